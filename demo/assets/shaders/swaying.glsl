// Plants: lit like a model, and bent by a wind that wanders over the land.
#pragma keywords SHADOWS FINE_SHADOWS LOD_LIGHTING_LOW
#include "shaders/light"

property float _Sway = 0.03;  // [tiles] for each tile above the model's foot
uniform float time;

#ifdef VERTEX
void main() {
  vec4 world = pose * vertexPosition;
  world.xz += sin(time * 1.3 - (world.x + world.z) * 0.23) * _Sway * max(vertexPosition.y, 0.0);
  gl_Position = worldToClip * world;
  LightVertex(world.xyz, (vertexColor * tint).rgb, vec4(0.0));
}
#else
void main() {
  fragment = vec4(LitColor(), 1.0);
}
#endif

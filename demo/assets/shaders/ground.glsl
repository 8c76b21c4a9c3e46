// Ground that is lit like a model, in soft patches, and with every other tile a shade darker.
#pragma keywords SHADOWS FINE_SHADOWS LOD_LIGHTING_LOW
#include "shaders/light"

property float _Checker = 0.04;  // shares of the colour
property float _Patches = 0.03;
passed vec2 halfTile;

#ifdef VERTEX
void main() {
  vec4 world = pose * vertexPosition;
  float wave = sin(world.x * 0.31 + 2.0 * sin(world.z * 0.17)) * cos(world.z * 0.27 - world.x * 0.11);
  halfTile = world.xz / 2.0;
  gl_Position = worldToClip * world;
  LightVertex(world.xyz, (vertexColor * tint).rgb * (1.0 + wave * _Patches * vec3(1.2, 1.0, 0.8)), vec4(0.0));
}
#else
void main() {
  vec2 odd = step(0.5, fract(halfTile));
  fragment = vec4(LitColor() * (1.0 - _Checker * abs(odd.x - odd.y)), 1.0);
}
#endif

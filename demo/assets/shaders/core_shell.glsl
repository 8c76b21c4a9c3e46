// The shell of a power core, 0.64 high, which can build itself up.
#pragma cull none
#pragma keywords SHADOWS FINE_SHADOWS LOD_LIGHTING_LOW
#include "shaders/light"

property float _Timeline = 1;  // how much of it is there, from the bottom up
property float _GrayscaleAmount = 0;
passed float height;

#ifdef VERTEX
void main() {
  vec4 world = pose * vertexPosition;
  height = vertexPosition.y / 0.64 + 0.5;
  vec3 color = mix(vertexColor.rgb, vec3(dot(vertexColor.rgb, vec3(0.3, 0.6, 0.1))), _GrayscaleAmount);
  gl_Position = worldToClip * world;
  LightVertex(world.xyz, color, vec4(0.0));
}
#else
void main() {
  if (height > _Timeline) discard;
  float seam = _Timeline < 1.0 ? smoothstep(_Timeline - 0.15, _Timeline, height) : 0.0;
  fragment = vec4(mix(LitColor(), vec3(1.0), seam), 1.0);
}
#endif

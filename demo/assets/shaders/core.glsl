// The stone of a power core, which looks along its z and back.
#pragma keywords SHADOWS FINE_SHADOWS LOD_LIGHTING_LOW
#include "shaders/light"

property vec4 _OverallColor = gold;   // of its two large faces
property vec4 _BGColor = gold;        // of those that slant towards its edge
property vec4 _FresnelColor = white;  // where these catch the light from above
property float _Timeline = 0;         // from 10, white-hot, to 0
property float _GrayscaleAmount = 0;

#ifdef VERTEX
void main() {
  vec4 world = pose * vertexPosition;
  float front = step(0.9, abs(vertexNormal.z));
  vec3 color = mix(_BGColor.rgb, _OverallColor.rgb, front);
  color = mix(color, _FresnelColor.rgb, (1.0 - front) * max(vertexNormal.y, 0.0));
  color = mix(color, vec3(1.0), clamp(_Timeline / 10.0, 0.0, 1.0));
  color = mix(color, vec3(dot(color, vec3(0.3, 0.6, 0.1))), _GrayscaleAmount);
  gl_Position = worldToClip * world;
  LightVertex(world.xyz, color, vec4(0.0));
}
#else
void main() { fragment = vec4(LitColor(), 1.0); }
#endif

// Models: coloured by vertex, under the sun or a lightmap.
#pragma keywords SHADOWS FINE_SHADOWS LOD_LIGHTING_LOW LIGHTMAP
#include "shaders/light"

property vec4 _Color = 1;
property vec4 _Flash = 0;  // takes the colour's place by its alpha, as when something is hit

#ifdef LIGHTMAP
uniform sampler2D lightmap;
uniform vec4 lightmapScaleOffset;
passed vec2 lightmapUv;
passed vec3 plainColor;
#endif

#ifdef VERTEX
void main() {
  vec4 world = pose * vertexPosition;
  vec3 color = (vertexColor * tint * _Color).rgb;
  gl_Position = worldToClip * world;
  LightVertex(world.xyz, color, _Flash);
#ifdef LIGHTMAP
  lightmapUv = vertexUv1 * lightmapScaleOffset.xy + lightmapScaleOffset.zw;
  plainColor = color;
#endif
}
#else
void main() {
#ifdef LIGHTMAP
  fragment = vec4(plainColor * texture(lightmap, lightmapUv).rgb, 1.0);
#else
  fragment = vec4(LitColor(), 1.0);
#endif
}
#endif

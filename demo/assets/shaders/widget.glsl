// All of the interface: sprites, grey sprites, glyphs and plain colours, clipped by their panels.
#pragma queue 3000
#pragma blend alpha
#pragma depth off
#pragma cull none

property sampler2D _MainTex;
property sampler2D _Glyphs;
property vec4 _Clip;       // left, bottom, right, top, in the panel's units
property vec4 _OuterClip;
property vec4 _Softness;   // over which it fades at each of these edges
property vec4 _OuterSoftness;
passed vec2 uv;
passed vec2 place;
passed vec4 color;
passed float ink;          // 0 texture, 1 grey texture, 2 glyph, 3 plain

#ifdef VERTEX
void main() {
  ink = vertexUv1.x;
  uv = ink > 1.5 ? vertexUv0 / vec2(textureSize(_Glyphs, 0)) : vertexUv0;
  place = vertexPosition.xy;
  color = vertexColor * tint;
  gl_Position = worldToClip * pose * vertexPosition;
}
#else
float Within(vec4 clip, vec4 softness) {
  vec4 inside = vec4(place - clip.xy, clip.zw - place) / max(softness, 0.001);
  vec2 least = clamp(min(inside.xy, inside.zw), 0.0, 1.0);
  return min(least.x, least.y);
}

void main() {
  vec4 drawn = vec4(1.0);
  if (ink < 1.5) {
    // Of two copies of the atlas the larger counts for more, which keeps edges crisp.
    drawn = texture(_MainTex, uv, -0.5);
    if (ink > 0.5) drawn.rgb = vec3(dot(drawn.rgb, vec3(0.299, 0.587, 0.114)));
  } else if (ink < 2.5) {
    drawn.a = textureLod(_Glyphs, uv, 0.0).a;
  }
  fragment = drawn * color;
  fragment.a *= Within(_Clip, _Softness) * Within(_OuterClip, _OuterSoftness);
}
#endif

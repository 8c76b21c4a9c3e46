// A part of a picture, as opaque as the mask is.
#pragma depth off
#pragma cull none

property sampler2D _MainTex;
property sampler2D _MaskTex;
property vec4 _SpriteUVRect = 0 0 1 1;
passed vec2 uv;

#ifdef VERTEX
void main() {
  uv = vertexUv0;
  gl_Position = worldToClip * pose * vertexPosition;
}
#else
void main() {
  fragment = texture(_MainTex, _SpriteUVRect.xy + uv * _SpriteUVRect.zw);
  fragment.a *= texture(_MaskTex, uv).a;
}
#endif

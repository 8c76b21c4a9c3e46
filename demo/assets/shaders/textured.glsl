// For the shaders of what ignores the light. They have the properties _MainTex and _Color.
passed vec2 uv;
passed vec4 color;

#ifdef VERTEX
void main() {
  uv = vertexUv0 * _MainTex_ST.xy + _MainTex_ST.zw;
  color = vertexColor * tint * _Color;
  gl_Position = worldToClip * (pose * vertexPosition);
}
#else
void main() {
  fragment = texture(_MainTex, uv) * color;
}
#endif

// A model that is locked or far away: in one colour, bright by its faces' slant, with scan lines.
property vec4 _Glow = sky;
passed vec3 color;

#ifdef VERTEX
void main() {
  vec3 normal = mat3(pose) * vertexNormal;
  float light = vertexNormal == vec3(0.0) ? 1.0 : dot(normalize(normal), vec3(-0.3, 0.8, -0.5));
  color = _Glow.rgb * (0.7 + 0.3 * light) + 0.25 * vertexColor.g;
  gl_Position = worldToClip * (pose * vertexPosition);
}
#else
void main() {
  fragment = vec4(color * (mod(gl_FragCoord.y, 4.0) < 2.0 ? 1.0 : 0.8), 1.0);
}
#endif

// What casts a shadow, into the shadow map.
#ifdef VERTEX
void main() {
  gl_Position = worldToClip * (pose * vertexPosition);
}
#else
void main() {}
#endif

// One pass of the blur behind dialogs, into a target of a quarter of the picture's size.
#pragma depth off
#pragma cull none

property sampler2D _MainTex;
property float Spread = 1;
property vec4 TextSize = 0 0 0 0;
passed vec2 uv;

#ifdef VERTEX
void main() {
  uv = vertexUv0;
  gl_Position = worldToClip * pose * vertexPosition;
}
#else
void main() {
  // Each of the four lies between texels, and so is an average itself.
  vec2 reach = 2.0 * Spread * TextSize.xy;
  vec3 sum = texture(_MainTex, uv + reach).rgb + texture(_MainTex, uv - reach).rgb +
             texture(_MainTex, uv + vec2(reach.x, -reach.y)).rgb +
             texture(_MainTex, uv - vec2(reach.x, -reach.y)).rgb;
  fragment = vec4(sum / 4.0, 1.0);
}
#endif

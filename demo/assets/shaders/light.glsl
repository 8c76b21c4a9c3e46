// For the shaders of what the sun shines on. They have the keywords SHADOWS, FINE_SHADOWS
// and LOD_LIGHTING_LOW, which makes do with hard shadows.
uniform vec3 towardsSun, sunColor, ambientSky, ambientEquator, ambientGround;

// Faces are flat, so their light is worked out for each vertex; only the shadow for each pixel.
passed vec3 sureLight;

#ifdef SHADOWS
passed vec3 sunLight;
uniform mat4 worldToShadow;
uniform sampler2DShadow shadowMap;
uniform vec2 shadowTexel;
passed vec3 shadowPoint;
#endif

#ifdef VERTEX

// A vertex without a normal glows. `cover` takes the lit colour's place by its alpha.
void LightVertex(vec3 world, vec3 color, vec4 cover) {
  vec3 x = pose[0].xyz, y = pose[1].xyz, z = pose[2].xyz;
  vec3 normal = mat3(pose) * (vertexNormal / max(vec3(dot(x, x), dot(y, y), dot(z, z)), 1e-12));
  bool glows = vertexNormal == vec3(0.0);
  normal = glows ? vec3(0.0) : normalize(normal);

  vec3 ambient = mix(ambientEquator, normal.y > 0.0 ? ambientSky : ambientGround, abs(normal.y));
  vec3 direct = color * sunColor * (max(dot(normal, towardsSun), 0.0) * (1.0 - cover.a));
  sureLight = mix(glows ? color : color * ambient, cover.rgb, cover.a);
#ifdef SHADOWS
  sunLight = direct;
  // Looked up a little off the face, which would otherwise shade itself in stripes.
  shadowPoint = (worldToShadow * vec4(world + normal * shadowTexel.y * 2.0, 1.0)).xyz;
#else
  sureLight += direct;
#endif
}

#else

#ifdef SHADOWS
float Sunshine() {
  vec3 point = vec3(shadowPoint.xy, min(shadowPoint.z, 1.0));
#if defined(FINE_SHADOWS) && !defined(LOD_LIGHTING_LOW)
  vec3 a = vec3(0.9, 0.3, 0.0) * shadowTexel.x, b = vec3(-a.y, a.x, 0.0);
  return (texture(shadowMap, point + a) + texture(shadowMap, point - a) +
          texture(shadowMap, point + b) + texture(shadowMap, point - b)) / 4.0;
#else
  return texture(shadowMap, point);
#endif
}

vec3 LitColor() { return sureLight + sunLight * Sunshine(); }
#else
vec3 LitColor() { return sureLight; }
#endif

#endif

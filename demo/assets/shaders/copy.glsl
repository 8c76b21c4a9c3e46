// What Drawing::Copy takes if it is given no material.
#pragma depth off

property sampler2D _MainTex;
property vec4 _Color = 1;
#include "shaders/textured"

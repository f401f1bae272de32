// All that lies behind: one triangle over the whole picture.
VARYING vec3 way;

// Ahead with the sign of y, half the width, half the height; then the sky's own colours and numbers.
uniform vec4 extra0;
uniform vec4 extra1;
uniform vec4 extra2;
uniform vec4 extra3;
uniform vec4 extra4;
uniform vec4 extra5;
uniform vec4 extra6;

#ifdef VERTEX
ATTRIBUTE vec2 vertex;

void main()
{
    way = extra0.xyz + extra1.xyz * vertex.x + extra2.xyz * vertex.y;
    gl_Position = vec4(vertex.x, vertex.y * extra0.w, 1.0, 1.0);
}
#else
#ifdef PICTURE
uniform sampler2D picture0;
#endif

void main()
{
    vec3 to = normalize(way);
#ifdef GRADIENT
    float above = 1.0 - pow(min(1.0, 1.0 - to.y), extra6.x);
    float below = 1.0 - pow(min(1.0, 1.0 + to.y), extra6.y);
    vec3 light = extra3.rgb * above + extra4.rgb * (1.0 - above - below) + extra5.rgb * below;
    light *= extra6.z;
#endif
#ifdef SUN_SKY
    // Air scatters blue first; near the horizon there is more of it. What is left of a low sun is red.
    vec3 scatter = extra3.rgb;
    vec3 light = (1.0 - exp(-scatter * extra6.z / (max(to.y, 0.0) * 1.6 + 0.13))) * extra5.rgb;
    light = mix(light, extra4.rgb, clamp(-to.y * 14.0 + 0.05, 0.0, 1.0));
    float near = max(dot(to, TO_SUN), 0.0);
    light += extra5.rgb * (2.0 * pow(near, extra6.y) + 0.06 * pow(near, 12.0)) * step(0.0, to.y);
    light *= extra6.w;
#endif
#ifdef PICTURE
    vec2 at = vec2(atan(to.x, to.z) * 0.1591549 + 0.5, acos(clamp(to.y, -1.0, 1.0)) * 0.3183099);
    vec3 light = TEXTURE(picture0, at).rgb;
    light *= light * extra3.rgb * extra6.w;
#endif
    RESULT = vec4(develop(light), COVERAGE);
}
#endif

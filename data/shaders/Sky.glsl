// The sky: one triangle that covers the whole picture, behind everything else.
VARYING vec3 way;

// The view direction with the sign of y, half the width and half the height of the view, then the colours and settings of the sky.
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

#ifdef CLOUDS
// Returns the same value for the same whole numbers, on phones too.
float chance(vec3 cell)
{
    vec3 mixed = fract(cell * vec3(0.1127, 0.0931, 0.1373));
    mixed += dot(mixed, mixed.yzx + 23.7);
    return fract((mixed.x + mixed.y) * mixed.z);
}

float billow(vec2 at)
{
    vec3 cell = vec3(floor(at), 5.0);
    vec2 share = smoothstep(0.0, 1.0, fract(at));
    vec2 low = vec2(chance(cell), chance(cell + vec3(1.0, 0.0, 0.0)));
    vec2 high = vec2(chance(cell + vec3(0.0, 1.0, 0.0)), chance(cell + vec3(1.0, 1.0, 0.0)));
    vec2 row = mix(low, high, share.y);
    return mix(row.x, row.y, share.x);
}

// A few cells of a fine grid contain a star, and most stars are faint.
vec3 stars(vec3 to)
{
    vec3 at = to * 130.0;
    float luck = chance(floor(at));
    float strength = max(luck - 0.95, 0.0) * 20.0;
    float core = max(1.0 - length(fract(at) - 0.5) * 2.8, 0.0);
    return mix(vec3(0.7, 0.85, 1.0), vec3(1.0, 0.85, 0.7), fract(luck * 977.0)) * (core * core * strength * strength * 2.5);
}
#endif

void main()
{
    vec3 to = normalize(way);
#ifdef GRADIENT
    float above = 1.0 - pow(min(1.0, 1.0 - to.y), extra6.x);
    float below = 1.0 - pow(min(1.0, 1.0 + to.y), extra6.y);
    vec3 light = extra3.rgb * above + extra4.rgb * (1.0 - above - below) + extra5.rgb * below;
#ifdef CLOUDS
    // Clouds are on a flat dome and fade out at the horizon. In a sky without one, they go on below. There, the dome is twisted the other way,
    // so the lower half does not look like a reflection of the upper one.
    float clear = max(smoothstep(0.02, 0.3, to.y), extra2.w);
    vec2 dome = to.xz + vec2(to.z, -to.x) * (extra2.w * to.y * 2.0);
    vec2 spot = dome / (abs(to.y) + 0.3 + extra2.w * 0.2) * 1.7 + vec2(40.0, 70.0);
    float thickness = billow(spot) * 0.55 + billow(spot * 2.3) * 0.3 + billow(spot * 5.9) * 0.15;
    float cover = smoothstep(0.0, 0.45, thickness + extra1.w - 0.95) * clear;
    light = mix(light + stars(to) * (extra6.w * clear), vec3(extra3.w, extra4.w, extra5.w), cover * 0.9);
#endif
    light *= extra6.z;
#endif
#ifdef SUN_SKY
    // Air scatters blue light most, and there is more air towards the horizon. The light of a low sun is therefore red.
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

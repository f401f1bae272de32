// Stands before every shader. Each file is compiled twice: once with VERTEX defined, once with FRAGMENT; for phones with MOBILE.
#ifdef MOBILE
precision highp float;
#ifdef VERTEX
#define ATTRIBUTE attribute
#else
#define RESULT gl_FragColor
#endif
#define VARYING varying
#define TEXTURE texture2D
#else
#ifdef VERTEX
#define ATTRIBUTE in
#define VARYING out
#else
#define VARYING in
out vec4 result;
#define RESULT result
#endif
#define TEXTURE texture
#endif

// What all that is drawn for one camera shares; Renderer.cpp fills it.
uniform vec4 scene0;
uniform vec4 scene1;
uniform vec4 scene2;
uniform vec4 scene3;
uniform vec4 scene4;
uniform vec4 scene5;
uniform vec4 scene6;
uniform vec4 scene7;
uniform vec4 scene8;
uniform vec4 scene9;
uniform vec4 scene10;
uniform vec4 scene11;
uniform vec4 scene12;
uniform vec4 scene13;
uniform vec4 scene14;
#define EYE scene4.xyz
#define TO_SUN scene5.xyz
#define SHADOW_STRENGTH scene5.w
#define SUN scene6.rgb
#define SHADOW_TEXEL scene6.w
#define SKY_ABOVE scene7.rgb
#define SKY_AROUND scene8.rgb
#define SKY_BELOW scene9.rgb
#define FOG scene10.rgb
#define FOG_START scene11.x
#define FOG_SLOPE scene11.y
#define FOG_DENSITY scene11.z
// 1 where alpha must say what is covered, not what glows.
#define COVERAGE scene11.w
#define EXPOSURE scene7.w

#if defined(PASSED) && !defined(MOBILE)
// A software rasteriser fetches uniforms for each point anew, which takes longer than much of its light. What comes along with the triangle is there at once: worth it where few triangles have most of the points.
flat VARYING vec4 passed4;
flat VARYING vec4 passed5;
flat VARYING vec4 passed6;
flat VARYING vec4 passed7;
flat VARYING vec4 passed8;
flat VARYING vec4 passed9;
flat VARYING vec4 passed10;
flat VARYING vec4 passed11;
#ifdef LAMPS
flat VARYING vec4 passedLamps[12];
#endif
#ifdef FRAGMENT
#define scene4 passed4
#define scene5 passed5
#define scene6 passed6
#define scene7 passed7
#define scene8 passed8
#define scene9 passed9
#define scene10 passed10
#define scene11 passed11
#define lamps passedLamps
#endif
#endif

#ifdef LAMPS
// Four lamps of three rows: position and 1 / range, colour, direction and cosine of half the cone (below -1 for a point).
#ifndef lamps
uniform vec4 lamps[12];
#endif
#endif

#ifdef VERTEX
void passOn()
{
#if defined(PASSED) && !defined(MOBILE)
    passed4 = scene4;
    passed5 = scene5;
    passed6 = scene6;
    passed7 = scene7;
    passed8 = scene8;
    passed9 = scene9;
    passed10 = scene10;
    passed11 = scene11;
#ifdef LAMPS
    for (int i = 0; i < 12; ++i)
        passedLamps[i] = lamps[i];
#endif
#endif
}
#endif

vec4 toScreen(vec3 at)
{
    vec4 point = vec4(at, 1.0);
    return vec4(dot(scene0, point), dot(scene1, point), dot(scene2, point), dot(scene3, point));
}

// Where a point lies in the shadow map.
vec3 toShadow(vec3 at)
{
    vec4 point = vec4(at, 1.0);
    return vec3(dot(scene12, point), dot(scene13, point), dot(scene14, point));
}

// A corner's normal as it is stored, through the rows of a matrix. It is not simply stretched along: a ramp that is made longer gets flatter.
vec3 placedNormal(vec3 x, vec3 y, vec3 z, vec3 stored)
{
    vec3 local = stored * 2.0078740 - 1.0;
    vec3 across = cross(y, z);
    vec3 turned = vec3(dot(across, local), dot(cross(z, x), local), dot(cross(x, y), local));
    return normalize(dot(across, x) < 0.0 ? -turned : turned);
}

// Light that comes from the sky alone.
vec3 skyLight(vec3 normal)
{
    return mix(SKY_AROUND, normal.y > 0.0 ? SKY_ABOVE : SKY_BELOW, abs(normal.y));
}

// How much the fog hides of what is so far away.
float fogAt(float away)
{
    return FOG_DENSITY > 0.0 ? 1.0 - exp2(-away * FOG_DENSITY) : clamp((away - FOG_START) * FOG_SLOPE, 0.0, 1.0);
}
float fog(vec3 at)
{
    return fogAt(distance(at, EYE));
}

// Light as it arrives becomes a colour as screens show it: highlights bend instead of breaking off, and a little contrast keeps colours rich.
vec3 develop(vec3 light)
{
    light *= EXPOSURE;
    vec3 shown = sqrt(min(light * (1.0 + light * 0.1) / (1.0 + light * 0.5), 1.0));
    return shown * (0.6 + shown * (1.2 - 0.8 * shown));
}

#ifdef FRAGMENT
#ifdef SHADOWS
#ifdef MOBILE
uniform sampler2D picture3;
float lit(vec3 at)
{
    // What desktops do by themselves: the answers of the four nearest points, mixed.
    vec2 share = fract(at.xy / SHADOW_TEXEL - 0.5);
    vec2 low = at.xy - share * SHADOW_TEXEL;
    vec2 high = low + SHADOW_TEXEL;
    vec4 lights = step(at.z, vec4(texture2D(picture3, low).r, texture2D(picture3, vec2(high.x, low.y)).r,
                                  texture2D(picture3, vec2(low.x, high.y)).r, texture2D(picture3, high).r));
    vec2 rows = mix(lights.xz, lights.yw, share.x);
    return mix(rows.x, rows.y, share.y);
}
#else
uniform sampler2DShadow picture3;
float lit(vec3 at)
{
    return texture(picture3, at);
}
#endif
#endif

// 0 in the sun, 1 in the shade. SOFT spreads the edges further than a point of the map does by itself.
float shadowAt(vec3 at)
{
#ifdef SHADOWS
#ifdef SOFT
    float t = SHADOW_TEXEL;
    float light = (lit(at + vec3(-0.9 * t, -0.5 * t, 0.0)) + lit(at + vec3(0.9 * t, -0.5 * t, 0.0)) + lit(at + vec3(0.0, t, 0.0))) / 3.0;
#else
    float light = lit(at);
#endif
    vec2 edge = abs(at.xy - 0.5);
    float far = clamp((max(edge.x, edge.y) - 0.42) * 14.0, 0.0, 1.0);
    return (1.0 - light) * (1.0 - far);
#else
    return 0.0;
#endif
}
#endif

#ifdef LAMPS
vec3 lampLight(vec3 at, vec3 normal)
{
    vec3 sum = vec3(0.0);
    for (int i = 0; i < 4; ++i)
    {
        vec4 place = lamps[i * 3];
        vec4 beam = lamps[i * 3 + 2];
        vec3 way = place.xyz - at;
        float away = length(way);
        way /= max(away, 0.001);
        float fade = clamp(1.0 - away * place.w, 0.0, 1.0);
        float cone = clamp((dot(-way, beam.xyz) - beam.w) * 8.0, 0.0, 1.0);
        sum += lamps[i * 3 + 1].rgb * (fade * fade * cone * (0.25 + 0.75 * max(dot(normal, way), 0.0)));
    }
    return sum;
}
#endif

// A corner of what covers the whole picture, and where in the picture it lies.
vec4 overPicture(vec2 corner, float signOfY, out vec2 place)
{
    place = vec2(corner.x, -corner.y) * 0.5 + 0.5;
    return vec4(corner.x, corner.y * signOfY, 0.0, 1.0);
}

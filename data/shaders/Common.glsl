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

#ifdef CASTING
#define LAMP_ROWS 18
#else
#define LAMP_ROWS 12
#endif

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
flat VARYING vec4 passedLamps[LAMP_ROWS];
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
// Four lamps of three rows: position and 1 / range, colour and how steeply its cone gets brighter, direction and cosine of half the cone (below -1 for a point).
// With CASTING, three more for each of the first two: the axes of its map, and how it casts its shadows.
#ifndef lamps
uniform vec4 lamps[LAMP_ROWS];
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
    for (int i = 0; i < LAMP_ROWS; ++i)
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
#if defined(SHADOWS) || defined(CASTING)
#ifdef MOBILE
// As drivers read colours, a map's distances would lose some digits, and light would fall in stripes.
precision highp sampler2D;
#define SHADOW_MAP sampler2D
float litPoint(sampler2D map, vec3 at, vec2 texel)
{
    // What desktops do by themselves: the answers of the four nearest points, mixed.
    vec2 share = fract(at.xy / texel - 0.5);
    vec2 low = at.xy - share * texel;
    vec2 high = low + texel;
    vec4 lights = step(at.z, vec4(texture2D(map, low).r, texture2D(map, vec2(high.x, low.y)).r,
                                  texture2D(map, vec2(low.x, high.y)).r, texture2D(map, high).r));
    vec2 rows = mix(lights.xz, lights.yw, share.x);
    return mix(rows.x, rows.y, share.y);
}
#else
#define SHADOW_MAP sampler2DShadow
#define litPoint(map, at, texel) texture(map, at)
#endif

// How much light gets there. SOFT spreads the edges further than a point of the map does by itself.
float lit(SHADOW_MAP map, vec3 at, vec2 texel)
{
#ifdef SOFT
    return (litPoint(map, at + vec3(vec2(-0.9, -0.5) * texel, 0.0), texel) +
            litPoint(map, at + vec3(vec2(0.9, -0.5) * texel, 0.0), texel) +
            litPoint(map, at + vec3(0.0, texel.y, 0.0), texel)) / 3.0;
#else
    return litPoint(map, at, texel);
#endif
}
#endif

#ifdef SHADOWS
uniform SHADOW_MAP picture3;
#endif

// 0 in the sun, 1 in the shade.
float shadowAt(vec3 at)
{
#ifdef SHADOWS
    float light = lit(picture3, at, vec2(SHADOW_TEXEL));
    vec2 edge = abs(at.xy - 0.5);
    float far = clamp((max(edge.x, edge.y) - 0.42) * 14.0, 0.0, 1.0);
    return (1.0 - light) * (1.0 - far);
#else
    return 0.0;
#endif
}
#endif

#ifdef LAMPS
vec3 lightOf(vec4 place, vec4 colour, vec4 beam, vec3 at, vec3 normal)
{
    vec3 way = place.xyz - at;
    float away = length(way);
    way /= max(away, 0.001);
    float fade = clamp(1.0 - away * place.w, 0.0, 1.0);
    float cone = clamp((dot(-way, beam.xyz) - beam.w) * colour.w, 0.0, 1.0);
    return colour.rgb * (fade * fade * cone * (0.25 + 0.75 * max(dot(normal, way), 0.0)));
}

// Of those that cast no shadows.
vec3 lampLight(vec3 at, vec3 normal)
{
    vec3 sum = vec3(0.0);
#ifdef CASTING
    for (int i = 2; i < 4; ++i)
#else
    for (int i = 0; i < 4; ++i)
#endif
        sum += lightOf(lamps[i * 3], lamps[i * 3 + 1], lamps[i * 3 + 2], at, normal);
    return sum;
}

#ifdef CASTING
// Of one that does. What turns away from it lies in its own shadow, however thin it is.
vec3 castLight(vec4 place, vec4 colour, vec4 beam, float strength, vec3 at, vec3 normal)
{
    float own = dot(normal, place.xyz - at) < 0.0 ? abs(strength) : 0.0;
    return lightOf(place, colour, beam, at, normal) * (1.0 - own);
}
#define FIRST_LIGHT(at, normal) castLight(lamps[0], lamps[1], lamps[2], lamps[14].w, at, normal)
#define SECOND_LIGHT(at, normal) castLight(lamps[3], lamps[4], lamps[5], lamps[17].w, at, normal)

// Where a place lies before a lamp, in ranges: across, along and ahead of its map; then how strong the shadow is, below zero for a beam.
vec4 before(vec4 lamp, vec4 across, vec4 along, vec4 ahead, vec3 at, vec3 normal)
{
    vec3 way = at - lamp.xyz;
    way += normal * (0.02 + across.w * length(way)); // off the surface, or no light would reach it
    return vec4(dot(across.xyz, way), dot(along.xyz, way), dot(ahead.xyz, way), ahead.w);
}
#define BEFORE_FIRST(at, normal) before(lamps[0], lamps[12], lamps[13], lamps[14], at, normal)
#define BEFORE_SECOND(at, normal) before(lamps[3], lamps[15], lamps[16], lamps[17], at, normal)

#ifdef FRAGMENT
uniform SHADOW_MAP picture2;

// How much of its light gets there. The map has three faces across and four down, and the second lamp begins at the third row: see Renderer.cpp.
float litByLamp(vec4 way, float row)
{
    vec3 side = way.xyz;
    vec2 face = vec2(0.0, row);
    float size = 2.0;
    if (way.w > 0.0)
    {
        vec3 far = abs(side);
        float isX = step(max(far.y, far.z), far.x);
        float isY = (1.0 - isX) * step(far.z, far.y);
        side = isX > 0.0 ? side.zyx : isY > 0.0 ? side.xzy : side.yxz;
        face += vec2(2.0 - 2.0 * isX - isY, step(0.0, side.z));
        size = 1.0;
    }
    float ahead = max(abs(side.z), 0.0001);
    vec2 at = side.xy / vec2(side.z < 0.0 ? -ahead : ahead, ahead) * 0.495 + 0.5;
    vec3 place = vec3((at * size + face) / vec2(3.0, 4.0), (256.0 - 1.0 / ahead) / 255.0);
    return 1.0 - abs(way.w) * (1.0 - lit(picture2, place, vec2(1.0 / 1152.0, 1.0 / 1536.0)));
}
#endif
#endif
#endif

// A corner of what covers the whole picture, and where in the picture it lies.
vec4 overPicture(vec2 corner, float signOfY, out vec2 place)
{
    place = vec2(corner.x, -corner.y) * 0.5 + 0.5;
    return vec4(corner.x, corner.y * signOfY, 0.0, 1.0);
}

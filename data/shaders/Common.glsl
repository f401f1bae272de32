// Precedes every shader. Each file is compiled twice, with VERTEX and with FRAGMENT defined. On phones, MOBILE is also defined.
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

// Values that are the same for everything drawn by one camera. Renderer.cpp sets them.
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
// 1 if alpha stores coverage instead of glow.
#define COVERAGE scene11.w
#define EXPOSURE scene7.w

#ifdef CASTING
#define LAMP_ROWS 18
#else
#define LAMP_ROWS 12
#endif

#if defined(PASSED) && !defined(MOBILE)
// A software rasteriser loads uniforms again for each fragment, which takes longer than much of the lighting. Values passed with the triangle are available immediately. This pays off if a few triangles cover most of the picture.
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
// Four lamps with three rows each: position and 1 / range; colour and sharpness of the cone's edge; direction and cosine of half the cone's angle (below -1 for point lights).
// With CASTING, the first two lamps have three more rows each: the axes of the shadow map, and its settings.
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

// Returns the coordinates of a point in the shadow map.
vec3 toShadow(vec3 at)
{
    vec4 point = vec4(at, 1.0);
    return vec3(dot(scene12, point), dot(scene13, point), dot(scene14, point));
}

// Transforms a stored vertex normal by the rows of a matrix. A normal does not scale like a position, because a longer ramp is flatter.
vec3 placedNormal(vec3 x, vec3 y, vec3 z, vec3 stored)
{
    vec3 local = stored * 2.0078740 - 1.0;
    vec3 across = cross(y, z);
    vec3 turned = vec3(dot(across, local), dot(cross(z, x), local), dot(cross(x, y), local));
    return normalize(dot(across, x) < 0.0 ? -turned : turned);
}

// The light from the sky, without the sun.
vec3 skyLight(vec3 normal)
{
    return mix(SKY_AROUND, normal.y > 0.0 ? SKY_ABOVE : SKY_BELOW, abs(normal.y));
}

// How much the fog hides at this distance.
float fogAt(float away)
{
    return FOG_DENSITY > 0.0 ? 1.0 - exp2(-away * FOG_DENSITY) : clamp((away - FOG_START) * FOG_SLOPE, 0.0, 1.0);
}
float fog(vec3 at)
{
    return fogAt(distance(at, EYE));
}

// Converts linear light to a screen colour. Highlights are compressed instead of clipped, and some contrast keeps the colours rich.
vec3 develop(vec3 light)
{
    light *= EXPOSURE;
    vec3 shown = sqrt(min(light * (1.0 + light * 0.1) / (1.0 + light * 0.5), 1.0));
    return shown * (0.6 + shown * (1.2 - 0.8 * shown));
}

#ifdef FRAGMENT
#if defined(SHADOWS) || defined(CASTING)
#ifdef MOBILE
// With the drivers' default precision, the distances in the map would be too coarse, and the light would have stripes.
precision highp sampler2D;
#define SHADOW_MAP sampler2D
float litPoint(sampler2D map, vec3 at, vec2 texel)
{
    // Desktop hardware does this itself: it interpolates the results of the four nearest texels.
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

// Returns how much light reaches the point. SOFT makes the edges softer than one texel of the map.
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

// The light of the lamps that cast no shadows.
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
// The light of a lamp that casts shadows. Surfaces that face away from it are always in shadow, even on thin objects.
vec3 castLight(vec4 place, vec4 colour, vec4 beam, float strength, vec3 at, vec3 normal)
{
    float own = dot(normal, place.xyz - at) < 0.0 ? abs(strength) : 0.0;
    return lightOf(place, colour, beam, at, normal) * (1.0 - own);
}
#define FIRST_LIGHT(at, normal) castLight(lamps[0], lamps[1], lamps[2], lamps[14].w, at, normal)
#define SECOND_LIGHT(at, normal) castLight(lamps[3], lamps[4], lamps[5], lamps[17].w, at, normal)

// Returns a point in a lamp's coordinates, in units of its range: across, along and ahead. The last value is the strength of the shadow, negative for spotlights.
vec4 before(vec4 lamp, vec4 across, vec4 along, vec4 ahead, vec3 at, vec3 normal)
{
    vec3 way = at - lamp.xyz;
    way += normal * (0.02 + across.w * length(way)); // off the surface, because it would otherwise shadow itself
    return vec4(dot(across.xyz, way), dot(along.xyz, way), dot(ahead.xyz, way), ahead.w);
}
#define BEFORE_FIRST(at, normal) before(lamps[0], lamps[12], lamps[13], lamps[14], at, normal)
#define BEFORE_SECOND(at, normal) before(lamps[3], lamps[15], lamps[16], lamps[17], at, normal)

#ifdef FRAGMENT
uniform SHADOW_MAP picture2;

// Returns how much of a lamp's light reaches the point. The map has three columns and four rows of faces, and the second lamp starts at the third row; see Renderer.cpp.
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

// Returns a corner of a triangle that covers the whole picture, and its texture coordinates.
vec4 overPicture(vec2 corner, float signOfY, out vec2 place)
{
    place = vec2(corner.x, -corner.y) * 0.5 + 0.5;
    return vec4(corner.x, corner.y * signOfY, 0.0, 1.0);
}

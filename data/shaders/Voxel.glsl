// Flat coloured faces. The light is calculated per vertex, and only the shadows per fragment.
VARYING vec4 inSun; // and the strength of the glow
#ifdef SHADOWS
VARYING vec3 shade;
#ifndef CASTING
VARYING vec3 inShade;
#endif
#endif
#ifdef CASTING
// With several shadows, the light is converted to a colour per fragment. inSun is then the light that is never shadowed.
VARYING vec3 fromSun;
VARYING vec3 fromFirst;
VARYING vec3 fromSecond;
VARYING vec4 beforeFirst;
VARYING vec4 beforeSecond;
#endif

#ifdef VERTEX
ATTRIBUTE vec3 vertex;
ATTRIBUTE vec4 normal;
ATTRIBUTE vec4 colour;
// For each object: three rows of its matrix, its tint and glow, and its deformation and own light.
uniform vec4 slots[SLOT_ROWS];

void main()
{
    int slot = int(normal.w * 255.0 + 0.5) * 5;
    vec4 x = slots[slot];
    vec4 y = slots[slot + 1];
    vec4 z = slots[slot + 2];
    vec4 look = slots[slot + 3];
    vec4 point = vec4(vertex + (abs(fract(vertex.yzx * 1.7) - 0.5) - 0.25) * slots[slot + 4].x, 1.0);
    vec3 at = vec3(dot(x, point), dot(y, point), dot(z, point));
    vec3 facing = placedNormal(x.xyz, y.xyz, z.xyz, normal.xyz);

    vec3 body = colour.rgb * look.rgb;
    body *= body;
    vec3 toEye = normalize(EYE - at);
    float rim = 1.0 - max(dot(facing, toEye), 0.0);
    vec3 around = skyLight(facing);
#ifdef LAMPS
    around += lampLight(at, facing);
#endif
    float glow = abs(look.w) * (1.0 - colour.a); // so that eyes glow, but not the head around them
    vec3 shine = slots[slot + 4].yzw * (1.0 - colour.a);
    // Faces at a grazing angle reflect the sky, so that silhouettes stay visible in front of a dark stadium.
    float hidden = look.w < 0.0 ? 0.0 : fog(at); // objects as far away as the sky are not affected by fog
    vec3 light = mix(body * (around + glow) + shine + SKY_AROUND * (rim * rim * rim * 0.35), FOG, hidden);
    vec3 sunlight = body * SUN * (max(dot(facing, TO_SUN), 0.0) * (1.0 - hidden));
    inSun = vec4(develop(light + sunlight), max(min(glow + max(shine.r, max(shine.g, shine.b)), 1.0) * (1.0 - hidden), COVERAGE));
#ifdef CASTING
    inSun.rgb = light;
    fromSun = sunlight;
    fromFirst = body * FIRST_LIGHT(at, facing) * (1.0 - hidden);
    fromSecond = body * SECOND_LIGHT(at, facing) * (1.0 - hidden);
    beforeFirst = BEFORE_FIRST(at, facing);
    beforeSecond = BEFORE_SECOND(at, facing);
#elif defined(SHADOWS)
    inShade = develop(light + sunlight * (1.0 - SHADOW_STRENGTH));
#endif
#ifdef SHADOWS
    shade = toShadow(at + facing * 0.15);
#endif
    gl_Position = toScreen(at);
}
#else
void main()
{
#ifdef CASTING
    vec3 light = inSun.rgb + fromFirst * litByLamp(beforeFirst, 0.0) + fromSecond * litByLamp(beforeSecond, 2.0);
#ifdef SHADOWS
    light += fromSun * (1.0 - SHADOW_STRENGTH * shadowAt(shade));
#else
    light += fromSun;
#endif
    RESULT = vec4(develop(light), inSun.a);
#elif defined(SHADOWS)
    RESULT = vec4(mix(inSun.rgb, inShade, shadowAt(shade)), inSun.a);
#else
    RESULT = inSun;
#endif
}
#endif

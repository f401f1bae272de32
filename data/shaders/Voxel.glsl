// Flat coloured faces: all light is worked out at the corners, only the shadow in between.
VARYING vec4 light;    // and how much it glows
VARYING vec4 sunlight; // and the fog
VARYING vec3 shade;

#ifdef VERTEX
ATTRIBUTE vec3 vertex;
ATTRIBUTE vec4 normal;
ATTRIBUTE vec4 colour;
// Of each object: three rows of its matrix, tint and glow, deform and shadows.
uniform vec4 slots[SLOT_ROWS];

void main()
{
    int slot = int(normal.w * 255.0 + 0.5) * 5;
    vec4 x = slots[slot];
    vec4 y = slots[slot + 1];
    vec4 z = slots[slot + 2];
    vec4 look = slots[slot + 3];
    vec4 more = slots[slot + 4];
    vec4 point = vec4(vertex + (abs(fract(vertex.yzx * 1.7) - 0.5) - 0.25) * more.x, 1.0);
    vec3 at = vec3(dot(x, point), dot(y, point), dot(z, point));
    vec3 local = normal.xyz * 2.0078740 - 1.0;
    vec3 facing = normalize(vec3(dot(x.xyz, local), dot(y.xyz, local), dot(z.xyz, local)));

    vec3 body = colour.rgb * look.rgb;
    body *= body;
    vec3 toEye = normalize(EYE - at);
    float rim = 1.0 - max(dot(facing, toEye), 0.0);
    vec3 around = skyLight(facing);
#ifdef LAMPS
    around += lampLight(at, facing);
#endif
    float glow = look.w * (1.0 - colour.a); // eyes shine, the head around them does not
    // Faces that turn away catch the sky: silhouettes stay clear before a dark stadium.
    light = vec4(body * (around + glow) + SKY_AROUND * (rim * rim * rim * 0.35), min(glow, 1.0));
    sunlight = vec4(body * SUN * max(dot(facing, TO_SUN), 0.0), fog(at));
    shade = more.y > 0.5 ? toShadow(at + facing * 0.07) : vec3(0.5, 0.5, 0.0);
    gl_Position = toScreen(at);
}
#else
void main()
{
    vec3 all = light.rgb + sunlight.rgb * sunAt(shade);
    float clear = 1.0 - sunlight.a;
    RESULT = vec4(develop(mix(FOG, all, clear)), max(light.a * clear, COVERAGE));
}
#endif

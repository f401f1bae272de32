// A bubble of force: bright where one looks along it, with cells that only just show where one looks through.
VARYING vec4 light;
VARYING vec3 place;
VARYING float edge; // 1 where one looks along it

#ifdef VERTEX
ATTRIBUTE vec3 vertex;
ATTRIBUTE vec4 normal;
uniform vec4 slots[SLOT_ROWS];

void main()
{
    int slot = int(normal.w * 255.0 + 0.5) * 5;
    vec4 x = slots[slot];
    vec4 y = slots[slot + 1];
    vec4 z = slots[slot + 2];
    vec4 point = vec4(vertex, 1.0);
    vec3 at = vec3(dot(x, point), dot(y, point), dot(z, point));
    vec3 facing = placedNormal(x.xyz, y.xyz, z.xyz, normal.xyz);
    vec4 look = slots[slot + 3];
    light = look;
    edge = 1.0 - abs(dot(facing, normalize(EYE - at)));
    place = vertex;
    gl_Position = toScreen(at);
}
#else
void main()
{
    // Three waves across each other make cells.
    vec3 waves = cos(vec3(dot(place, vec3(17.0, 9.0, 0.0)), dot(place, vec3(-9.0, 4.0, 17.0)), dot(place, vec3(-8.0, -13.0, -17.0))));
    float cell = smoothstep(-0.4, -1.1, waves.x + waves.y + waves.z);
    float rim = edge * edge;
    float shown = light.a * (rim * rim * 0.9 + 0.03 + cell * (0.06 + rim * 0.4));
    RESULT = vec4(light.rgb * shown, shown * (1.0 - COVERAGE));
}
#endif

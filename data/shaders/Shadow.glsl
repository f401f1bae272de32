// Stores the distance of the nearest object from the light.
#ifdef VERTEX
ATTRIBUTE vec3 vertex;
ATTRIBUTE vec4 normal;
uniform vec4 slots[SLOT_ROWS];

void main()
{
    int slot = int(normal.w * 255.0 + 0.5) * 5;
    vec4 point = vec4(vertex, 1.0);
    gl_Position = toScreen(vec3(dot(slots[slot], point), dot(slots[slot + 1], point), dot(slots[slot + 2], point)));
}
#else
void main()
{
    RESULT = vec4(1.0);
}
#endif

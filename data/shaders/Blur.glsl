// Spreads a picture to all sides, perhaps on top of another one.
VARYING vec2 uv;
VARYING vec2 pace;

#ifdef VERTEX
ATTRIBUTE vec2 vertex;
uniform vec4 extra0; // a step, sign of y
void main()
{
    pace = extra0.xy;
    gl_Position = overPicture(vertex, extra0.z, uv);
}
#else
uniform sampler2D picture0;
#ifdef PLUS
uniform sampler2D picture1;
#endif

vec3 at(float x, float y)
{
    return TEXTURE(picture0, uv + vec2(x, y) * pace).rgb;
}

void main()
{
    vec3 sum = at(0.0, 0.0) * 0.2;
    sum += (at(-1.5, 0.0) + at(1.5, 0.0) + at(0.0, -1.5) + at(0.0, 1.5)) * 0.125;
    sum += (at(-1.4, -1.4) + at(1.4, -1.4) + at(-1.4, 1.4) + at(1.4, 1.4)) * 0.075;
#ifdef PLUS
    sum += TEXTURE(picture1, uv).rgb;
#endif
    RESULT = vec4(sum, 1.0);
}
#endif

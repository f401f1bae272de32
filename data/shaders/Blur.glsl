// Blurs a picture, and optionally adds another one that is a quarter as large.
VARYING vec2 uv;
VARYING vec2 pace;

#ifdef VERTEX
ATTRIBUTE vec2 vertex;
uniform vec4 extra0; // the distance between samples, the sign of y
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

vec3 spread(sampler2D picture, vec2 stride)
{
#define AT(x, y) TEXTURE(picture, uv + vec2(x, y) * stride).rgb
    vec3 sum = AT(0.0, 0.0) * 0.2;
    sum += (AT(-1.5, 0.0) + AT(1.5, 0.0) + AT(0.0, -1.5) + AT(0.0, 1.5)) * 0.125;
    sum += (AT(-1.4, -1.4) + AT(1.4, -1.4) + AT(-1.4, 1.4) + AT(1.4, 1.4)) * 0.075;
    return sum;
}

void main()
{
    vec3 sum = spread(picture0, pace);
#ifdef PLUS
    sum += spread(picture1, pace * 4.3);
#endif
    RESULT = vec4(sum, 1.0);
}
#endif

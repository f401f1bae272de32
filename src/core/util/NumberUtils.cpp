#include "core/util/NumberUtils.h"
#include "engine/base/Maths.h"
#include "engine/base/Text.h"

namespace tarnwick
{

namespace
{
float wrapped(float angle, float half)
{
    // Uses the remainder instead of a loop, so that very large angles take no longer.
    if (std::abs(angle) <= half)
        return angle;
    float rest = std::fmod(angle, half * 2);
    return rest > half ? rest - half * 2 : rest < -half ? rest + half * 2 : rest;
}

// Products instead of pow(): results that all players see must be identical on every machine.
float squared(float value) { return value * value; }
float cubed(float value) { return value * value * value; }
float inOut(float (&power)(float), float value)
{
    return value < 0.5f ? power(value * 2) / 2 : 1 - power(2 - value * 2) / 2;
}
} // namespace

std::string NumberUtils::GetRoundedToNearestThousandString(int number)
{
    if (number < 1000)
        return ToText(number);
    return ToText(number / 1000) + "." + ToText(number % 1000 / 100) + "k";
}

int NumberUtils::AddWithoutOverflowing(int number1, int number2)
{
    return std::max(0, SaturatingAdd(number1, number2));
}

int NumberUtils::FloatCeilToIntWithoutOverflowing(float f) { return CeilToInt(f); }

int NumberUtils::FloatCeilToPositiveInt(float f) { return std::max(0, CeilToInt(f)); }

float NumberUtils::ClampMinus180To180(float rotationDeg) { return wrapped(rotationDeg, 180); }

float NumberUtils::ClampMinusPIToPI(float angleRad) { return wrapped(angleRad, Pi); }

int NumberUtils::StringToIntegerOrZero(std::string_view inputString) { return ToInt(inputString).value_or(0); }

float NumberUtils::EaseInQuad(float start, float end, float value) { return LerpUnclamped(start, end, squared(value)); }

float NumberUtils::EaseOutQuad(float start, float end, float value)
{
    return LerpUnclamped(start, end, value * (2 - value));
}

float NumberUtils::EaseInOutQuad(float start, float end, float value)
{
    return LerpUnclamped(start, end, inOut(squared, value));
}

float NumberUtils::EaseInCubic(float start, float end, float value) { return LerpUnclamped(start, end, cubed(value)); }

float NumberUtils::EaseOutCubic(float start, float end, float value)
{
    return LerpUnclamped(start, end, 1 - cubed(1 - value));
}

float NumberUtils::EaseInOutCubic(float start, float end, float value)
{
    return LerpUnclamped(start, end, inOut(cubed, value));
}

std::string NumberUtils::AddLeadingZero(int number)
{
    return number >= 0 && number < 10 ? "0" + ToText(number) : ToText(number);
}

} // namespace tarnwick

#pragma once
#include <string>
#include <string_view>

namespace tarnwick::NumberUtils
{

/// Formats a number as "999", "1.0k" or "12.3k". Thousands have one decimal and are always rounded down.
std::string GetRoundedToNearestThousandString(int number);
/// Returns at least 0 and at most the largest int.
int AddWithoutOverflowing(int number1, int number2);
/// Rounds up to an int, and returns at most the largest int.
int FloatCeilToIntWithoutOverflowing(float f);
int FloatCeilToPositiveInt(float f);
/// Wraps an angle into the range without changing its direction. Both ends of the range stay as they are.
float ClampMinus180To180(float rotationDeg);
float ClampMinusPIToPI(float angleRad);
int StringToIntegerOrZero(std::string_view inputString);

/// Go from `start` to `end` while `value` goes from 0 to 1.
float EaseInQuad(float start, float end, float value);
float EaseOutQuad(float start, float end, float value);
float EaseInOutQuad(float start, float end, float value);
float EaseInCubic(float start, float end, float value);
float EaseOutCubic(float start, float end, float value);
float EaseInOutCubic(float start, float end, float value);

/// Two digits for clocks, such as "07".
std::string AddLeadingZero(int number);

} // namespace tarnwick::NumberUtils

#pragma once
#include <string>
#include <string_view>

namespace tarnwick::NumberUtils
{

/// "999", "1.0k", "12.3k": thousands with one digit behind the point, never rounded up.
std::string GetRoundedToNearestThousandString(int number);
/// Never below 0, and the greatest int in place of more.
int AddWithoutOverflowing(int number1, int number2);
/// Upwards to a whole number, and the greatest int in place of more.
int FloatCeilToIntWithoutOverflowing(float f);
int FloatCeilToPositiveInt(float f);
/// The same angle; both ends stay as they are.
float ClampMinus180To180(float rotationDeg);
float ClampMinusPIToPI(float angleRad);
int StringToIntegerOrZero(std::string_view inputString);

/// From start to end while value goes from 0 to 1.
float EaseInQuad(float start, float end, float value);
float EaseOutQuad(float start, float end, float value);
float EaseInOutQuad(float start, float end, float value);
float EaseInCubic(float start, float end, float value);
float EaseOutCubic(float start, float end, float value);
float EaseInOutCubic(float start, float end, float value);

/// Two digits for clocks: "07".
std::string AddLeadingZero(int number);

} // namespace tarnwick::NumberUtils

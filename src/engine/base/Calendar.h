#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace tarnwick
{

/// Moments are ticks of 100 ns since the start of year 1, in UTC. Save files and messages use them too.
inline constexpr int64_t TicksPerSecond = 10'000'000;
inline constexpr int64_t TicksPerDay = TicksPerSecond * 86'400;

/// A moment as a date and a time of day.
struct CalendarTime
{
    int Year = 1, Month = 1, Day = 1, Hour = 0, Minute = 0, Second = 0;
    bool operator==(const CalendarTime&) const = default;
};

int64_t UtcNow();
CalendarTime ToUtcTime(int64_t ticks);
/// In the machine's time zone, including daylight saving time.
CalendarTime ToLocalTime(int64_t ticks);
int64_t FromUtcTime(const CalendarTime& time);
/// Reads "2021-05-09T18:30:00Z", also with fractions of a second, an offset from UTC ("+02:00"), or only the date.
/// Returns null for anything else.
std::optional<int64_t> ReadTime(std::string_view text);
/// "9 May 2021", in the format of the player's language ("en", "de", "ja", "zh-CN").
std::string LongDate(const CalendarTime& time, std::string_view language);

} // namespace tarnwick

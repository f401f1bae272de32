#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace tarnwick
{

/// Moments are ticks of 100 ns since the start of year 1, in UTC: what save files and messages hold.
inline constexpr int64_t TicksPerSecond = 10'000'000;
inline constexpr int64_t TicksPerDay = TicksPerSecond * 86'400;

/// A moment as a clock on the wall shows it.
struct CalendarTime
{
    int Year = 1, Month = 1, Day = 1, Hour = 0, Minute = 0, Second = 0;
    bool operator==(const CalendarTime&) const = default;
};

int64_t UtcNow();
CalendarTime ToUtcTime(int64_t ticks);
/// In the time zone of the machine, summer time included.
CalendarTime ToLocalTime(int64_t ticks);
int64_t FromUtcTime(const CalendarTime& time);
/// "2021-05-09T18:30:00Z", also with fractions, a distance from UTC ("+02:00") or the date alone. None for anything
/// else.
std::optional<int64_t> ReadTime(std::string_view text);
/// "9 May 2021", as the player's language ("en", "de", "ja", "zh-CN") writes it.
std::string LongDate(const CalendarTime& time, std::string_view language);

} // namespace tarnwick

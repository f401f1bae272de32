#include "engine/base/Calendar.h"
#include "engine/base/Text.h"
#include <algorithm>
#include <chrono>
#include <ctime>
#include <limits>

namespace tarnwick
{

namespace
{

constexpr int64_t DaysBefore1970 = 719'162;

/// Reads `count` digits from the front of the text. If they are not there, returns -1 and takes nothing.
int takeNumber(std::string_view& text, size_t count)
{
    int value = 0;
    for (size_t i = 0; i < count; ++i)
    {
        if (i >= text.size() || text[i] < '0' || text[i] > '9')
            return -1;
        value = value * 10 + text[i] - '0';
    }
    text.remove_prefix(count);
    return value;
}

std::chrono::year_month_day dateOf(const CalendarTime& time)
{
    return {std::chrono::year(time.Year), std::chrono::month(static_cast<unsigned>(time.Month)),
            std::chrono::day(static_cast<unsigned>(time.Day))};
}

bool take(std::string_view& text, std::string_view oneOf)
{
    if (text.empty() || oneOf.find(text[0]) == oneOf.npos)
        return false;
    text.remove_prefix(1);
    return true;
}

} // namespace

int64_t UtcNow()
{
    using Ticks = std::chrono::duration<int64_t, std::ratio<1, TicksPerSecond>>;
    auto since1970 = std::chrono::system_clock::now().time_since_epoch();
    return std::chrono::duration_cast<Ticks>(since1970).count() + DaysBefore1970 * TicksPerDay;
}

CalendarTime ToUtcTime(int64_t ticks)
{
    using namespace std::chrono;
    int64_t days = ticks / TicksPerDay, second = ticks % TicksPerDay / TicksPerSecond;
    year_month_day date = sys_days(std::chrono::days(days - DaysBefore1970));
    return {static_cast<int>(date.year()),
            static_cast<int>(static_cast<unsigned>(date.month())),
            static_cast<int>(static_cast<unsigned>(date.day())),
            static_cast<int>(second / 3600),
            static_cast<int>(second / 60 % 60),
            static_cast<int>(second % 60)};
}

CalendarTime ToLocalTime(int64_t ticks)
{
    // Ask the system only for the offset from UTC, because the clock of a 32-bit system ends in 2038.
    using Limits = std::numeric_limits<std::time_t>;
    auto seconds = static_cast<std::time_t>(
        std::clamp<int64_t>(ticks / TicksPerSecond - DaysBefore1970 * 86'400, Limits::min(), Limits::max()));
    std::tm local{};
    return ToUtcTime(localtime_r(&seconds, &local) ? ticks + local.tm_gmtoff * TicksPerSecond : ticks);
}

int64_t FromUtcTime(const CalendarTime& time)
{
    int64_t days = std::chrono::sys_days(dateOf(time)).time_since_epoch().count() + DaysBefore1970;
    return days * TicksPerDay + (time.Hour * 3600 + time.Minute * 60 + time.Second) * TicksPerSecond;
}

std::optional<int64_t> ReadTime(std::string_view text)
{
    CalendarTime time;
    time.Year = takeNumber(text, 4);
    time.Month = take(text, "-") ? takeNumber(text, 2) : -1;
    time.Day = take(text, "-") ? takeNumber(text, 2) : -1;
    if (time.Year < 1 || time.Month < 1 || time.Day < 1 || !dateOf(time).ok())
        return std::nullopt;
    int64_t fraction = 0, offset = 0;
    if (take(text, "T "))
    {
        time.Hour = takeNumber(text, 2);
        time.Minute = take(text, ":") ? takeNumber(text, 2) : -1;
        time.Second = take(text, ":") ? takeNumber(text, 2) : 0;
        if (time.Hour < 0 || time.Hour > 23 || time.Minute < 0 || time.Minute > 59 || time.Second < 0 ||
            time.Second > 60)
            return std::nullopt;
        if (take(text, "."))
            for (int64_t unit = TicksPerSecond / 10; !text.empty() && text[0] >= '0' && text[0] <= '9'; unit /= 10)
                fraction += takeNumber(text, 1) * unit;
        bool east = !text.empty() && text[0] == '+';
        if (!take(text, "Z") && take(text, "+-"))
        {
            int hours = takeNumber(text, 2);
            take(text, ":");
            int minutes = takeNumber(text, 2);
            if (hours < 0 || minutes < 0)
                return std::nullopt;
            offset = (hours * 60 + minutes) * 60 * TicksPerSecond * (east ? 1 : -1);
        }
    }
    return text.empty() ? std::optional(FromUtcTime(time) + fraction - offset) : std::nullopt;
}

std::string LongDate(const CalendarTime& time, std::string_view language)
{
    if (language.starts_with("ja") || language.starts_with("zh"))
        return Format("{0}年{1}月{2}日", time.Year, time.Month, time.Day);
    constexpr const char* German[] = {"Januar", "Februar", "März",      "April",   "Mai",      "Juni",
                                      "Juli",   "August",  "September", "Oktober", "November", "Dezember"};
    constexpr const char* English[] = {"January", "February", "March",     "April",   "May",      "June",
                                       "July",    "August",   "September", "October", "November", "December"};
    int month = std::clamp(time.Month, 1, 12) - 1;
    return language.starts_with("de") ? Format("{0}. {1} {2}", time.Day, German[month], time.Year)
                                      : Format("{0} {1} {2}", time.Day, English[month], time.Year);
}

} // namespace tarnwick

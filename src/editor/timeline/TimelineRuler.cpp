/*
 * Draws the time scale of the timeline for its current scroll position and zoom, and passes
 * presses on to it. Draw converts seconds to pixels with two values from Timeline, the pixels per
 * second and the left edge, and asks GetFramesBetweenLines and GetSecondsBetweenLabels how far
 * apart the lines must be. Nothing is kept between draws.
 */
#include "editor/timeline/TimelineRuler.h"
#include "editor/timeline/LevelEditorAnimationTimeline.h"
#include "engine/ui/Painter.h"
#include "level/timeline/LevelEditorAnimationManager.h"
#include <charconv>

namespace tarnwick
{

void TimelineRuler::Describe(TypeOf<TimelineRuler>& type)
{
    type.Base<Graphic>();
    type.Field("Timeline", &TimelineRuler::Timeline);
    type.Field("IsHeader", &TimelineRuler::IsHeader);
    type.Field("LineTint", &TimelineRuler::LineTint);
    type.Field("FrameLineTint", &TimelineRuler::FrameLineTint);
    type.Field("LabelTint", &TimelineRuler::LabelTint);
    type.Field("HeaderSecondIncrements", &TimelineRuler::HeaderSecondIncrements);
    type.Field("HeaderLabelMinDistance", &TimelineRuler::HeaderLabelMinDistance);
    type.Field("HeaderBGPixelsPerFrame", &TimelineRuler::HeaderBGPixelsPerFrame).AtLeast(1);
}

// Rounds to whole milliseconds first, so 59.9996 becomes "1m". 3690.5 seconds are 61 minutes and a
// rest of 30.5, which gives "1h 1m 30.5s".
std::string TimelineRuler::GetLabelText(double seconds)
{
    const double exact = std::rint(seconds * 1000) / 1000;
    const int minutes = static_cast<int>(exact / 60), hours = minutes / 60;
    std::string text;
    const auto add = [&text](const std::string& part) { text += (text.empty() ? "" : " ") + part; };
    if (hours >= 1)
        add(std::to_string(hours) + "h");
    if (minutes % 60 > 0)
        add(std::to_string(minutes % 60) + "m");
    if (const double rest = exact - 60 * minutes; rest >= 0.001)
    {
        // The rest is below 60 with at most three decimals, so seven significant digits show it
        // fully and hide the error of the subtraction.
        std::array<char, 32> digits;
        const auto end =
            std::to_chars(digits.data(), digits.data() + digits.size(), rest, std::chars_format::general, 7);
        add(std::string(digits.data(), end.ptr) + "s");
    }
    return text;
}

// At 25 pixels per second and a minimum of 60, steps of 1 and 5 seconds take 25 and 125 pixels, so
// 5 is used. If no step is wide enough, the last is returned, so the list must not be empty.
float TimelineRuler::GetSecondsBetweenLabels(float pixelsPerSecond) const
{
    for (const float seconds : HeaderSecondIncrements)
        if (seconds * pixelsPerSecond > HeaderLabelMinDistance)
            return seconds;
    return HeaderSecondIncrements.back();
}

// At 0.3 pixels per frame and a limit of 50 / 10 = 5 pixels, 1 and 10 frames take 0.3 and 3
// pixels, so the result is 100.
int TimelineRuler::GetFramesBetweenLines(float pixelsPerSecond) const
{
    const float perFrame = pixelsPerSecond / LevelEditorAnimationManager::SamplesPerSecond;
    int frames = 1;
    while (perFrame * static_cast<float>(frames) < HeaderBGPixelsPerFrame / 10 && frames < 1'000'000)
        frames *= 10;
    return frames;
}

void TimelineRuler::Draw(Painter& painter, const Rect& area)
{
    const float pixelsPerSecond = Timeline->GetPixelsPerSecond();
    // The negated comparisons also reject NaN. The zoom is a divisor below.
    if (!(pixelsPerSecond > 0) || !(area.Width > 0))
        return;
    painter.Area(area, Tint);
    const float first = Timeline->GetLeftEdgeX() / pixelsPerSecond, line = 1 / painter.Density();
    const auto xOf = [&](double seconds) { return area.X + static_cast<float>((seconds - first) * pixelsPerSecond); };

    constexpr double frame = 1.0 / LevelEditorAnimationManager::SamplesPerSecond;
    const double between = GetFramesBetweenLines(pixelsPerSecond) * frame;
    const float height = IsHeader ? area.Height / 4 : area.Height;
    // Multiplying a whole line number, instead of adding up seconds, keeps rounding errors from
    // growing along the ruler.
    for (double at = std::max(0.0, std::ceil(first / between)); xOf(at * between) < area.X + area.Width; ++at)
        painter.Area({xOf(at * between), area.Y, line, height}, FrameLineTint);

    // The first label may begin to the left of the visible area.
    double step = GetSecondsBetweenLabels(pixelsPerSecond);
    while (step * pixelsPerSecond < 8) // otherwise an animation of several months would have too many labels to read
        step *= 10;
    for (double at = std::max(0.0, std::floor(first / step) - 1); xOf(at * step) < area.X + area.Width; ++at)
    {
        const float x = xOf(at * step);
        painter.Area({x, area.Y, line, area.Height}, LineTint);
        if (IsHeader)
            painter.Text(GetLabelText(at * step), Timeline->GetFont(), 18, {x + 5, area.Y + area.Height * 0.32f},
                         LabelTint);
    }
}

void TimelineRuler::OnPointerDown(const PointerEvent& event)
{
    if (event.Button != 0)
        return;
    if (IsHeader)
        Timeline->OnMouseDownOnTimelineHeader();
    else
        Timeline->OnKeyframeTimelineClicked();
}

} // namespace tarnwick

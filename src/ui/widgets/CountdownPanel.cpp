#include "ui/widgets/CountdownPanel.h"

#include "core/util/NumberUtils.h"
#include "engine/base/Calendar.h"
#include "engine/ui/Label.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

void CountdownPanel::Describe(TypeOf<CountdownPanel>& type)
{
    using T = CountdownPanel;
    type.Field("DaysLabel", &T::DaysLabel);
    type.Field("HoursLabel", &T::HoursLabel);
    type.Field("MinutesLabel", &T::MinutesLabel);
    type.Field("SecondsLabel", &T::SecondsLabel);
    type.Field("DaysRoot", &T::DaysRoot);
    type.Field("HoursRoot", &T::HoursRoot);
    type.Field("MinutesRoot", &T::MinutesRoot);
    type.Field("SecondsRoot", &T::SecondsRoot);
    type.Field("CountdownContextLabel", &T::CountdownContextLabel);
    type.Field("CountdownCompleteLabel", &T::CountdownCompleteLabel);
    type.Field("CountdownCountingObjects", &T::CountdownCountingObjects);
}

void CountdownPanel::Initialize(int64_t targetDate, const std::string& countdownContextText,
                                const std::string& countdownCompleteText)
{
    _targetDate = targetDate;
    _isCountdownActive = true;
    CountdownContextLabel->Text = countdownContextText;
    if (CountdownCompleteLabel)
        CountdownCompleteLabel->Text = countdownCompleteText;
    const bool isCounting = targetDate >= UtcNow();
    if (!isCounting && countdownCompleteText.empty())
        Self().SetActive(false);
    else
        showCounting(isCounting);
}

void CountdownPanel::showCounting(bool isCounting)
{
    SetShown(CountdownCountingObjects, isCounting);
    if (CountdownCompleteLabel)
        CountdownCompleteLabel->Self().SetActive(!isCounting);
}

void CountdownPanel::OnFrame()
{
    if (!_isCountdownActive)
        return;
    const int64_t remaining = _targetDate - UtcNow();
    if (remaining < 0)
        return showCounting(false);
    const int64_t seconds = remaining / TicksPerSecond;
    DaysLabel->Text = std::to_string(remaining / TicksPerDay);
    DaysRoot->SetActive(remaining >= TicksPerDay);
    auto show = [&](Label& label, Object& root, int64_t length, int64_t perNextUnit)
    {
        label.Text = NumberUtils::AddLeadingZero(static_cast<int>(seconds / length % perNextUnit));
        root.SetActive(seconds >= length);
    };
    show(*HoursLabel, *HoursRoot, 3600, 24);
    show(*MinutesLabel, *MinutesRoot, 60, 60);
    show(*SecondsLabel, *SecondsRoot, 1, 60);
}

} // namespace tarnwick

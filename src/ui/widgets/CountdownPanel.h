#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

class Label;

/// Counts down to a point in time, in days, hours, minutes and seconds. Leading units that are zero are left out.
class CountdownPanel : public Component
{
public:
    Ref<Label> DaysLabel, HoursLabel, MinutesLabel, SecondsLabel;
    Ref<Object> DaysRoot, HoursRoot, MinutesRoot, SecondsRoot;
    Ref<Label> CountdownContextLabel, CountdownCompleteLabel;
    std::vector<Ref<Object>> CountdownCountingObjects;

    static void Describe(TypeOf<CountdownPanel>& type);

    /// `targetDate` is in calendar ticks. If that time has passed and there is no text for it, the panel hides.
    void Initialize(int64_t targetDate, const std::string& countdownContextText,
                    const std::string& countdownCompleteText);

    void OnFrame() override;

private:
    void showCounting(bool isCounting);

    int64_t _targetDate = 0;
    bool _isCountdownActive = false;
};

} // namespace tarnwick

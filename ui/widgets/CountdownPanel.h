#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

class Label;

/// Counts days, hours, minutes and seconds down to a moment. Units that are nought and lead are left out.
class CountdownPanel : public Component
{
public:
    Ref<Label> DaysLabel, HoursLabel, MinutesLabel, SecondsLabel;
    Ref<Object> DaysRoot, HoursRoot, MinutesRoot, SecondsRoot;
    Ref<Label> CountdownContextLabel, CountdownCompleteLabel;
    std::vector<Ref<Object>> CountdownCountingObjects;

    static void Describe(TypeOf<CountdownPanel>& type);

    /// `targetDate` in ticks of the calendar. For one that has passed, without a text for that, the panel hides.
    void Initialize(int64_t targetDate, const std::string& countdownContextText,
                    const std::string& countdownCompleteText);

    void OnFrame() override;

private:
    void showCounting(bool isCounting);

    int64_t _targetDate = 0;
    bool _isCountdownActive = false;
};

} // namespace tarnwick

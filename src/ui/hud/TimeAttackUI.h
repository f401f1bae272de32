#pragma once
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Animator;
class Label;

/// The clock of a time attack run.
class TimeAttackUI : public GamePanel
{
public:
    Ref<Label> TimeLeftLabel;
    Ref<tarnwick::Animator> Animator;

    static void Describe(TypeOf<TimeAttackUI>& type);
    void Show();

private:
    void refresh();
    void onTimeLeftChanged();

    bool _hasAddedEventListeners = false;
    int _lastDisplayedValue = -1;
};

} // namespace tarnwick

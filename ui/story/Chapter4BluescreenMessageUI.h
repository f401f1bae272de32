#pragma once

#include "engine/world/Callback.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// What somebody has left for the moment in which the player's mind first changes bodies. The game stands still behind
/// it.
class Chapter4BluescreenMessageUI : public GamePanel
{
public:
    static void Describe(TypeOf<Chapter4BluescreenMessageUI>& type);

    /// Calls when the player has closed it.
    void Show(const Callback<>& completeCallback);
    void OnContinueButtonClicked();
    /// It wants to be read.
    bool StepBack(const BackPress&) override { return true; }

private:
    Callback<> _completeCallback;
};

} // namespace tarnwick

#pragma once

#include "engine/world/Callback.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// A message that somebody has left for the moment when the player first changes bodies. The game is paused while it is
/// open.
class Chapter4BluescreenMessageUI : public GamePanel
{
public:
    static void Describe(TypeOf<Chapter4BluescreenMessageUI>& type);

    /// `completeCallback` is called when the player has closed the message.
    void Show(const Callback<>& completeCallback);
    void OnContinueButtonClicked();
    /// Does nothing: the message is meant to be read, and only its button closes it.
    bool StepBack(const BackPress&) override { return true; }

private:
    Callback<> _completeCallback;
};

} // namespace tarnwick

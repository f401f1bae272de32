#pragma once

#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Button;
class Label;

/// Offers skill points for watching a video, and gives them once the video has been watched to the end. Implements
/// MobileCtrLib::ShowAdInfo and the functions next to it.
class RewardPrompt : public GamePanel
{
public:
    Ref<Label> pointText;
    Ref<Button> VideoBtn;
    /// A short message, which is outside the prompt.
    Ref<Object> ShowMsgUI;
    Ref<Label> showmsgText;
    Ref<Object> showMsgBtn;

    static void Describe(TypeOf<RewardPrompt>& type);

    /// Does nothing unless a video is ready and no reward is pending.
    void Show(int points);
    void Watch();
    /// A message without a button disappears on its own.
    void ShowMessage(const std::string& text, bool hasButton);

private:
    Routine waitForReward();
    Routine hideMessageLater();

    Running _rewardWait, _message;
};

} // namespace tarnwick

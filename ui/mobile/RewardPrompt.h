#pragma once

#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Button;
class Label;

/// Offers skill points for watching a video, and gives them when it has been watched to its end. It is the work behind
/// MobileCtrLib::ShowAdInfo and its neighbours.
class RewardPrompt : public GamePanel
{
public:
    Ref<Label> pointText;
    Ref<Button> VideoBtn;
    /// A short message; it stands outside the prompt.
    Ref<Object> ShowMsgUI;
    Ref<Label> showmsgText;
    Ref<Object> showMsgBtn;

    static void Describe(TypeOf<RewardPrompt>& type);

    /// Only when a video is ready, and none is being waited for.
    void Show(int points);
    void Watch();
    /// One without a button passes by itself.
    void ShowMessage(const std::string& text, bool hasButton);

private:
    Routine waitForReward();
    Routine hideMessageLater();

    Running _rewardWait, _message;
};

} // namespace tarnwick

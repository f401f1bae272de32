#pragma once

#include "engine/base/Colour.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Image;
class SteamWorkshopItem;

/// Asks how the player liked the level by another player that he has just won. He votes by key while he plays on.
class RateLastLevelUI : public GamePanel
{
public:
    /// What is seen of it; the panel itself stays active.
    Ref<Object> VotingPanel;
    Ref<Image> VoteUpThumb, VoteDownThumb;
    Colour VoteUpColor = Colour::White(), VoteDownColor = Colour::White();

    static void Describe(TypeOf<RateLastLevelUI>& type);

    void Initialize() { Self().SetActive(true); }
    void InitializeUI() override { Initialize(); }
    /// Nothing after one of the game's own levels.
    void Show();
    void Hide() override;
    bool IsShowing() const { return VotingPanel->IsActiveSelf(); }

    /// He may change his mind.
    void VoteUp();
    void VoteDown();
    void SetVote(bool isUp);
    /// Called by the animation.
    void PlayStampSound();

    void OnCreated() override;
    void OnFrame() override;

private:
    bool isShowingItem() const { return IsShowing() && _steamWorkshopItem; }
    void stamp(const std::string& state, bool isUp);

    std::shared_ptr<SteamWorkshopItem> _steamWorkshopItem;
};

} // namespace tarnwick

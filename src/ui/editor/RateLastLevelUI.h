#pragma once

#include "engine/base/Colour.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Image;
class SteamWorkshopItem;

/// Asks the player to rate another player's level after winning it. The keys for voting work while the game continues.
class RateLastLevelUI : public GamePanel
{
public:
    /// The visible part. The panel itself stays active.
    Ref<Object> VotingPanel;
    Ref<Image> VoteUpThumb, VoteDownThumb;
    Colour VoteUpColor = Colour::White(), VoteDownColor = Colour::White();

    static void Describe(TypeOf<RateLastLevelUI>& type);

    void Initialize() { Self().SetActive(true); }
    void InitializeUI() override { Initialize(); }
    /// Does nothing after one of the game's own levels.
    void Show();
    void Hide() override;
    bool IsShowing() const { return VotingPanel->IsActiveSelf(); }

    /// The player can change their vote.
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

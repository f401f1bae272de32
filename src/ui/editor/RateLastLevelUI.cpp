/*
 * Takes a vote on the workshop level just played, by key or by button, without stopping the game.
 * Show fetches the current item, and VoteUp and VoteDown both pass through stamp, which plays the
 * animation, tints the thumbs and sends the vote. Hide forgets the item, which also turns the
 * voting keys off.
 */
#include "ui/editor/RateLastLevelUI.h"

#include "core/foundation/GlobalEventManager.h"
#include "core/input/InputManager.h"
#include "editor/NowPlayingWorkshopManager.h"
#include "editor/WorkshopService.h"
#include "engine/animation/Animator.h"
#include "engine/ui/Image.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

void RateLastLevelUI::Describe(TypeOf<RateLastLevelUI>& type)
{
    using T = RateLastLevelUI;
    type.Base<GamePanel>();
    type.Field("VotingPanel", &T::VotingPanel);
    type.Field("VoteUpThumb", &T::VoteUpThumb);
    type.Field("VoteDownThumb", &T::VoteDownThumb);
    type.Field("VoteUpColor", &T::VoteUpColor);
    type.Field("VoteDownColor", &T::VoteDownColor);
    type.Method("VoteUp", &T::VoteUp);
    type.Method("VoteDown", &T::VoteDown);
    type.Method("PlayStampSound", &T::PlayStampSound).ClipsMayCall();
}

void RateLastLevelUI::OnCreated()
{
    Hide();
    for (Event<> event :
         {GlobalEvents::EnteredPhotoMode, GlobalEvents::GamePaused, GlobalEvents::PlayerGrabbedForUpgrade})
        GlobalEventManager::Instance()->AddEventListener(event, this, &RateLastLevelUI::Hide);
}

// Only the voting part is hidden. The base version isn't called, so the panel stays active and can
// be shown again.
void RateLastLevelUI::Hide()
{
    Find<Animator>()->SetEnabled(false);
    VotingPanel->SetActive(false);
    _steamWorkshopItem.reset();
    VoteUpThumb->Tint = VoteDownThumb->Tint = Colour::White();
}

void RateLastLevelUI::Show()
{
    // Clears the tint and animation of an earlier vote before the new item is fetched.
    Hide();
    _steamWorkshopItem = NowPlayingWorkshopManager::Instance()->GetCurrentItem();
    VotingPanel->SetActive(_steamWorkshopItem != nullptr);
}

void RateLastLevelUI::OnFrame()
{
    if (!isShowingItem())
        return;
    const InputManager& input = *InputManager::Instance();
    // If both keys go down in the same frame, the vote is up.
    if (input.GetButtonDown("Vote Up"))
        VoteUp();
    else if (input.GetButtonDown("Vote Down"))
        VoteDown();
}

void RateLastLevelUI::VoteUp()
{
    PlayMenuSound("MascotVoteUp");
    stamp("VoteUp", true);
}

void RateLastLevelUI::VoteDown()
{
    PlayMenuSound("MascotVoteDown");
    stamp("VoteDown", false);
}

void RateLastLevelUI::stamp(const std::string& state, bool isUp)
{
    PlayMenuSound("MascotVoteUpZap");
    // Hide switched the animator off, so it has to be enabled before a state can play.
    Find<Animator>()->SetEnabled(true);
    Find<Animator>()->Play(state);
    // The other thumb goes back to white, so after a changed vote only the latest choice is
    // coloured.
    VoteUpThumb->Tint = isUp ? VoteUpColor : Colour::White();
    VoteDownThumb->Tint = isUp ? Colour::White() : VoteDownColor;
    SetVote(isUp);
}

void RateLastLevelUI::SetVote(bool isUp)
{
    if (_steamWorkshopItem)
        WorkshopService::Current().SetVoteOn(*_steamWorkshopItem, isUp);
}

void RateLastLevelUI::PlayStampSound()
{
    if (isShowingItem())
        PlayMenuSound("MascotSlideIn");
}

} // namespace tarnwick

#include "ui/twitch/TwitchWorkshopSuggestionUI.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/InputManager.h"
#include "core/input/TweenMover.h"
#include "editor/SteamWorkshopItem.h"
#include "engine/animation/Animator.h"
#include "engine/base/Text.h"
#include "engine/ui/Label.h"
#include "twitch/TwitchWorkshopSuggestionManager.h"
#include "ui/GameUIRoot.h"
#include "ui/editor/RateLastLevelUI.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

void TwitchWorkshopSuggestionUI::Describe(TypeOf<TwitchWorkshopSuggestionUI>& type)
{
    using T = TwitchWorkshopSuggestionUI;
    type.Base<GamePanel>();
    type.Field("VotingPanel", &T::VotingPanel);
    type.Field("TitleText", &T::TitleText);
    type.Field("QueueLengthText", &T::QueueLengthText);
    type.Field("ViewerWhoSuggestedText", &T::ViewerWhoSuggestedText);
    type.Field("QueueLengthChangeHash", &T::QueueLengthChangeHash);
    type.Field("QueueLengthChangeStartScale", &T::QueueLengthChangeStartScale);
    type.Field("ThumbsUpAnimator", &T::ThumbsUpAnimator);
    type.Field("ThumbsDownAnimator", &T::ThumbsDownAnimator);
    type.Method("AcceptSuggestion", &T::AcceptSuggestion);
    type.Method("RejectSuggestion", &T::RejectSuggestion);
    type.Method("OnSlideAwayFinished", &T::OnSlideAwayFinished).ClipsMayCall();
}

void TwitchWorkshopSuggestionUI::OnStarted()
{
    using T = TwitchWorkshopSuggestionUI;
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::TwitchWorkshopSuggestionAdded, this, &T::OnWorkshopSuggestionAdded);
    events.AddEventListener(GlobalEvents::PlayerGrabbedForUpgrade, this, &T::OnPlayerGrabbedForUpgrade);
    events.AddEventListener(GlobalEvents::PlayerReleasedFromUpgradeGrip, this, &T::OnPlayerReleasedFromUpgradeGrip);
    Hide();
}

void TwitchWorkshopSuggestionUI::Hide()
{
    Find<Animator>()->SetEnabled(false);
    VotingPanel->SetActive(false);
    _currentlyDisplayedSuggestion.reset();
}

void TwitchWorkshopSuggestionUI::SlideHide()
{
    Find<Animator>()->SetEnabled(true);
    Find<Animator>()->Play("SlideAway");
}

void TwitchWorkshopSuggestionUI::OnSlideAwayFinished()
{
    Hide();
    RefreshSuggestionContents();
}

void TwitchWorkshopSuggestionUI::OnWorkshopSuggestionAdded()
{
    if (!IsShowing())
        RefreshSuggestionContents();
    RefreshTitleCount();
}

void TwitchWorkshopSuggestionUI::RefreshTitleCount()
{
    const int length = static_cast<int>(TwitchWorkshopSuggestionManager::Instance()->GetSuggestions().size());
    QueueLengthText->Text = std::to_string(length);
    if (std::exchange(_lastQueueLength, length) == length)
        return;
    QueueLengthText->Self().SetLocalScale(Vector3::One() * QueueLengthChangeStartScale);
    QueueLengthText->Find<TweenMover>()->ScaleTo(Vector3::One(), QueueLengthChangeHash);
}

void TwitchWorkshopSuggestionUI::RefreshSuggestionContents()
{
    const auto& suggestions = TwitchWorkshopSuggestionManager::Instance()->GetSuggestions();
    if (suggestions.empty())
        return Hide();
    _currentlyDisplayedSuggestion = std::make_shared<WorkshopItemSuggestion>(suggestions.front());
    TitleText->Text = ShortLine(_currentlyDisplayedSuggestion->WorkshopItem->Title, 40);
    ViewerWhoSuggestedText->Text =
        Format(Translated("viewerSuggests"), ShortLine(_currentlyDisplayedSuggestion->SuggestingViewerUsername, 25));
    VotingPanel->SetActive(true);
    Find<Animator>()->SetEnabled(true);
    Find<Animator>()->Play("SlideIn");
}

void TwitchWorkshopSuggestionUI::OnFrame()
{
    // The same keys rate the last level.
    if (!IsShowing() || _isPlayerHeldForUpgrade || GameUIRoot::Instance()->RateLastLevelUI->IsShowing())
        return;
    const InputManager& input = *InputManager::Instance();
    if (input.GetButtonDown("Vote Up"))
        AcceptSuggestion();
    else if (input.GetButtonDown("Vote Down"))
        RejectSuggestion();
}

void TwitchWorkshopSuggestionUI::decide(Animator& thumb, std::string_view sound)
{
    if (!std::exchange(_currentlyDisplayedSuggestion, nullptr))
        return;
    TwitchWorkshopSuggestionManager::Instance()->RemoveFirst();
    PlayMenuSound(std::string(sound));
    thumb.Play("Pressed");
    RefreshTitleCount();
    SlideHide();
}

} // namespace tarnwick

/*
 * Keeps at most one badge on the title screen for a developer who is live. The instantiator checks
 * again when stream data or the notification setting changes, and when it is enabled. Each check
 * compares the badge wanted now with the one present, then keeps, replaces or removes it.
 * Dismissing a badge is recorded in the live manager, which later checks consult.
 */
#include "ui/community/TwitchDevLivePanel.h"
#include "core/foundation/GameVersionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/settings/SettingsManager.h"
#include "engine/animation/Animator.h"
#include "engine/ui/Rectangle.h"
#include "twitch/TwitchWhoIsLiveManager.h"
#include "ui/widgets/WebLinkButton.h"

namespace tarnwick
{

void TwitchDevLivePanel::Describe(TypeOf<TwitchDevLivePanel>& type)
{
    type.Base<GamePanel>();
    type.Field("DeveloperUserID", &TwitchDevLivePanel::DeveloperUserID);
    type.Field("SpeechBubble", &TwitchDevLivePanel::SpeechBubble);
    type.Method("OnDismissButtonPressed", &TwitchDevLivePanel::OnDismissButtonPressed);
}

void TwitchDevLivePanel::OnDismissButtonPressed()
{
    Hide();
    TwitchWhoIsLiveManager::Instance()->SetDevLiveDismissed();
}

void TwitchDevLiveInstantiator::Describe(TypeOf<TwitchDevLiveInstantiator>& type)
{
    type.Field("ShowSpeechBubble", &TwitchDevLiveInstantiator::ShowSpeechBubble);
}

void TwitchDevLiveInstantiator::OnStarted()
{
    if (GameVersionManager::IsConsoleBuild())
        return;
    for (Event<> event : {GlobalEvents::TwitchDevLiveStreamsRefreshed, GlobalEvents::DevIsLiveSettingChanged})
        GlobalEventManager::Instance()->AddEventListener(event, this, &TwitchDevLiveInstantiator::RefreshWhoIsLive);
}

void TwitchDevLiveInstantiator::OnEnabled()
{
    // Catches up on data that arrived while this object was disabled, since the event for it may
    // have passed.
    if (const TwitchWhoIsLiveManager* live = TwitchWhoIsLiveManager::Instance();
        live && live->HasRetrievedLiveDevelopers())
        RefreshWhoIsLive();
}

void TwitchDevLiveInstantiator::RefreshWhoIsLive()
{
    const TwitchWhoIsLiveManager* live = TwitchWhoIsLiveManager::Instance();
    const SettingsManager* settings = SettingsManager::Instance();
    const bool isWanted = Self().IsActive() && live && settings && settings->AreDevLiveNotificationsEnabled() &&
                          !live->HasDismissedDevLiveNotificationsThisSession();
    // Null means that no badge may be shown, for whichever reason, and leads to the removal of an
    // existing one.
    const TwitchDevLivePanel* badge = isWanted ? live->GetActiveDeveloperLiveTemplate() : nullptr;
    // A badge for the same developer survives, so a refresh does not recreate it.
    if (_activePanel && (!badge || badge->DeveloperUserID != _activePanel->DeveloperUserID))
    {
        _activePanel->Self().Destroy();
        // Cleared so that the code below sees no badge and can create the new one.
        _activePanel = nullptr;
    }
    if (!badge)
        return;
    if (_activePanel)
        return _activePanel->Find<Animator>()->Play("Idle");
    _activePanel = App::Current().World.Instantiate(*badge, Placement(Self()));
    // Drops any offset stored in the template, so the badge sits at this object's place.
    _activePanel->Find<Rectangle>()->SetAnchoredPosition({});
    _activePanel->SetSpeechBubbleVisible(ShowSpeechBubble);
    _activePanel->Find<WebLinkButton>()->URL = live->GetActiveDevStreamInfo()->GetLiveURL();
}

} // namespace tarnwick

/*
 * Hands events of a match on to the singletons that act on them, and keeps nothing of them in this
 * class. Emotes alone are decided here, since their robots must be found from the sender's
 * connection.
 */
#include "match/MultiplayerMatchManager.h"
#include "ai/CharacterTracker.h"
#include "combat/effects/AttackManager.h"
#include "core/foundation/GameVersionManager.h"
#include "engine/session/Session.h"
#include "match/EmoteManager.h"
#include "net/schema/LevelObjectEvents.h"
#include "net/schema/MatchEvents.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/character/FirstPersonMover.h"
#include "story/garbage/GarbageManager.h"

namespace tarnwick
{

void MultiplayerMatchManager::OnEvent(ClientEmoteEvent& event)
{
    const Connection* player = event.Source();
    // A null source has to stop here: below it would equal the controller of any robot whose
    // Controller() is null.
    if (!player || !TheSession().IsServer())
        return;
    // The event itself names no robot, so a client reaches only those its own connection controls.
    // Availability is asked for each robot's own id.
    for (FirstPersonMover* robot : CharacterTracker::Instance()->GetAllPlayers())
        if (robot->Net().Controller() == player &&
            EmoteManager::Instance()->IsEmoteAvailableToPlayer(robot->GetPlayFabID(), event.EmoteIndex))
            robot->SetActiveEmoteIndex(event.EmoteIndex);
}

void MultiplayerMatchManager::OnEvent(ClientGarbageInfoEvent& event)
{
    GarbageManager::Instance()->ProcessClientGarbageInfoEvent(event);
}

void MultiplayerMatchManager::OnEvent(ServerRequestsGarbageInfoEvent& event)
{
    GarbageManager::Instance()->ProcessServerRequestsGarbageInfoEvent(event);
}

void MultiplayerMatchManager::OnEvent(ForcefieldRepulsionEvent& event)
{
    // A repulsed arrow passes 3 and stays silent; anything else passes 1 and, outside the demo,
    // also plays the clip.
    AttackManager::Instance()->CreateForcefieldRepulseVFX(event.VFXPosition, event.VFXFacingDirection,
                                                          event.IsRepulsingArrow ? 3.0f : 1.0f);
    if (!event.IsRepulsingArrow && !GameVersionManager::IsDemoVersion())
        SpeechAudioManager::Instance()->PlayOneOffAudioClip("AnnounceAccessDenied", 1);
}

void MultiplayerMatchManager::OnEvent(PlayCommentatorSpeechEvent& event)
{
    SpeechAudioManager::Instance()->OnCommentatorSpeech(event);
}

} // namespace tarnwick

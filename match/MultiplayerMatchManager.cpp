#include "match/MultiplayerMatchManager.h"
#include "combat/effects/AttackManager.h"
#include "core/foundation/GameVersionManager.h"
#include "net/schema/LevelObjectEvents.h"
#include "net/schema/MatchEvents.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "story/garbage/GarbageManager.h"

namespace tarnwick
{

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

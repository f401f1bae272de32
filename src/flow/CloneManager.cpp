#include "flow/CloneManager.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/DelegateScheduler.h"
#include "core/foundation/GlobalEventManager.h"
#include "editor/challenges/ChallengeManager.h"
#include "flow/CloneArea.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "flow/records/GameDataManager.h"
#include "modes/ArenaCoopManager.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "upgrades/UpgradeManager.h"

namespace tarnwick
{

void CloneManager::Describe(TypeOf<CloneManager>& type) { type.Field("CloneArea", &CloneManager::CloneArea); }

int CloneManager::GetNumClones() const
{
    if (!GameModeManager::UsesSharedCoopClones())
        return GameDataManager::Instance()->GetNumClones() + _numRepairClones;
    const ArenaCoopManager* coop = ArenaCoopManager::Instance();
    return coop ? coop->GetNumSharedClones() : 0;
}

int CloneManager::GetNumStartingClones() const
{
    return GameModeManager::UsesChallengeExtraClones() ? ChallengeManager::Instance()->GetChallengeStartClones() : 0;
}

void CloneManager::ResetData()
{
    _numRepairClones = _numPromised = 0;
    GameDataManager::Instance()->SetNumClones(GetNumStartingClones());
    if (CloneArea)
        CloneArea->RemoveAllClones();
}

void CloneManager::CreateClone(bool cloneInitiateByPlayer)
{
    GameDataManager::Instance()->IncreaseNumClones(1);
    _lastCloneInitiatedByPlayer = cloneInitiateByPlayer;
    DelegateScheduler::Instance()->Schedule(this, &CloneManager::onCloneArrives,
                                            UpgradeManager::Instance()->CloseUIDelay + 0.8);
}

void CloneManager::onCloneArrives()
{
    if (CloneArea)
        CloneArea->CreateNewClone(_lastCloneInitiatedByPlayer);
    SpeechAudioManager& speech = *SpeechAudioManager::Instance();
    // If a sentence is playing, this waits until it has ended. The sequence after it waits in turn.
    DelegateScheduler::Instance()->Schedule([&speech] { speech.PlayOneOffAudioClip("AnnounceCloneCreated", 0); },
                                            speech.GetTimeRemainingOfCurrentSentence());
    if (_lastCloneInitiatedByPlayer &&
        !ChallengeManager::Instance()->HasGameplayModifier(GameplayModifierType::UpgradesAreRandom))
        speech.PlaySequence("PlayerCreatedClone", true, 2);
    DispatchEvent(GlobalEvents::CloneCreated);
}

void CloneManager::CreateRepairClone()
{
    ++_numRepairClones;
    CloneArea->CreateNewRepairClone();
}

bool CloneManager::takeOne()
{
    GameDataManager& run = *GameDataManager::Instance();
    if (_numRepairClones > 0)
        --_numRepairClones;
    else if (run.GetNumClones() > 0)
        run.IncreaseNumClones(-1);
    else
        return false;
    return true;
}

void CloneManager::OnPlayerKilledClone(bool killedByPlayer)
{
    if (!takeOne() && _numPromised > 0)
        --_numPromised;
    AudioManager::Instance()->PlayClipGlobal(AudioLibrary::Instance()->RoundDefeat);
    if (SpeechAudioManager& speech = *SpeechAudioManager::Instance(); !speech.IsAnyoneSpeaking())
        speech.PlaySequence("PlayerKilledClone", true, 1);
    if (CloneArea)
        CloneArea->ForgetDeadClones();
    DispatchEvent(GlobalEvents::CloneDestroyed);
    if (killedByPlayer)
        DispatchEvent(GlobalEvents::CloneDestroyedByPlayer);
}

void CloneManager::ActivateNextCloneAfterWait(float delay)
{
    if (takeOne())
        ++_numPromised;
    DelegateScheduler::Instance()->Schedule(this, &CloneManager::activateNextClone, delay);
}

void CloneManager::activateNextClone()
{
    if (!GameFlowManager::Instance()->IsWaitingToSpawnClone())
        return; // the run has restarted in the meantime
    if (_numPromised > 0)
        --_numPromised;
    else if (!takeOne())
        return GameFlowManager::Instance()->OnNoCloneLeftToActivate();
    CloneArea->ActivateNextClone();
}

} // namespace tarnwick

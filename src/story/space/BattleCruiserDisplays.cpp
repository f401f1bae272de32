#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "engine/render/ParticleSystem.h"
#include "engine/ui/FollowWorldPosition.h"
#include "engine/ui/Image.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "story/space/BattleCruiserLocationUIMarker.h"
#include "story/space/BattleCruiserShieldUI.h"
#include "story/space/BattleCruiserShields.h"
#include "story/space/GlobalBattleCruiserParticleSystem.h"
#include "story/space/SpaceCombatManager.h"
#include "ui/GameUIRoot.h"
#include "ui/UIManager.h"
#include "ui/upgrades/EnergyUI.h"

namespace tarnwick
{

// --- Shields ---

void BattleCruiserShieldUI::Describe(TypeOf<BattleCruiserShieldUI>& type)
{
    type.Field("RightFill", &BattleCruiserShieldUI::RightFill);
    type.Field("LeftFill", &BattleCruiserShieldUI::LeftFill);
    type.Field("Gauges", &BattleCruiserShieldUI::Gauges);
    type.Field("MissileLockIndicator", &BattleCruiserShieldUI::MissileLockIndicator);
}

void BattleCruiserShieldUI::Initialize(BattleCruiserShields& ownerShields)
{
    _ownerShields = ownerShields;
    Find<FollowWorldTransform>()->TargetTransform = ownerShields.Self();
}

void BattleCruiserShieldUI::OnFrame()
{
    if (!_ownerShields || _ownerShields->OwnerHasDied())
        return Self().Destroy();
    for (Image* fill : {RightFill.Get(), LeftFill.Get()})
        fill->SetFillAmount(_ownerShields->GetShieldPower());
    Gauges->SetActive(GameUIRoot::Instance()->EnergyUI->Self().IsActive());
    const bool isHunted =
        SpaceCombatManager::Instance()->BattleCruiserMissileLockIndicatorPool.GetNumActiveObjects() > 0;
    MissileLockIndicator->SetActive(isHunted);
    if (!isHunted)
        stopBeeping();
    else if (!_missileLockBeepingSource)
        _missileLockBeepingSource =
            AudioManager::Instance()->PlayClipGlobal(AudioLibrary::Instance()->BattleCruiserMissileLock, 0, true);
}

void BattleCruiserShieldUI::stopBeeping()
{
    if (_missileLockBeepingSource)
        _missileLockBeepingSource->StopPlaying();
    _missileLockBeepingSource = nullptr;
}

// --- Markers of other ships ---

void BattleCruiserLocationUIMarker::Describe(TypeOf<BattleCruiserLocationUIMarker>& type)
{
    using Self = BattleCruiserLocationUIMarker;
    type.Field("CharacterPortrait", &Self::CharacterPortrait);
    type.Field("CharacterPortraitSideHuggingDistance", &Self::CharacterPortraitSideHuggingDistance);
    type.Field("TimeToShowPortraitAfterSpeechEnd", &Self::TimeToShowPortraitAfterSpeechEnd);
}

void BattleCruiserLocationUIMarker::Initialize(const std::shared_ptr<Sprite>& portraitSprite)
{
    CharacterPortrait->Sprite = portraitSprite;
    CharacterPortrait->Self().SetActive(false);
    _rectTransform = Find<Rectangle>();
    _followWorldTransform = Find<FollowWorldTransform>();
    _portraitTransform = CharacterPortrait->Find<Rectangle>();
    _portraitStartPosition = _portraitTransform->AnchoredPosition();
    _timeToStopSpeaking = -1;
}

void BattleCruiserLocationUIMarker::ShowPortraitUntilNoLongerSpeaking()
{
    const SpeechSentence* sentence = SpeechAudioManager::Instance()->GetCurrentSentence();
    if (!sentence || !CharacterPortrait->Sprite)
        return;
    _ourSpeaker = sentence->SpeakerName;
    _isSpeaking = true;
    CharacterPortrait->Self().SetActive(true);
    _timeToStopSpeaking = -1;
}

void BattleCruiserLocationUIMarker::OnFrame()
{
    if (!_isSpeaking)
        return;
    placePortrait();
    if (_timeToStopSpeaking < 0 && !SpeechAudioManager::Instance()->IsSpeaking(_ourSpeaker))
        _timeToStopSpeaking = Time().Now + TimeToShowPortraitAfterSpeechEnd;
    if (_timeToStopSpeaking > 0 && Time().Now > _timeToStopSpeaking)
    {
        CharacterPortrait->Self().SetActive(false);
        _isSpeaking = false;
    }
}

void BattleCruiserLocationUIMarker::placePortrait()
{
    Vector2 place = _portraitStartPosition;
    if (_followWorldTransform->IsHuggingSides())
    {
        const Vector2 middle = UIManager::Instance()->UIRoot->Size() / 2;
        place = (middle - _rectTransform->AnchoredPosition()).Unit() * CharacterPortraitSideHuggingDistance;
    }
    _portraitTransform->SetAnchoredPosition(place);
    // The marker grows as the ship comes closer. A face of that size would hide the ship and the reticule.
    _portraitTransform->Self().SetLocalScale(Vector3::One() / std::max(1.0f, Self().LocalScale().X));
}

// --- Sparks ---

void GlobalBattleCruiserParticleSystem::OnCreated()
{
    Singleton::OnCreated();
    _particleSystem = Find<ParticleSystem>();
}

void GlobalBattleCruiserParticleSystem::EmitSingle(const Vector3& impactPosition, const Vector3& laserDirection)
{
    _particleSystem->Emit({.Position = impactPosition, .Rotation = Quaternion::Look(laserDirection).Euler()});
}

} // namespace tarnwick

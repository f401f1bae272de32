#include "ui/upgrades/EnergyUI.h"
#include "ai/CharacterTracker.h"
#include "combat/effects/AttackManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/TweenMover.h"
#include "core/localization/LocalizationManager.h"
#include "core/util/DestroyPooledAfterWait.h"
#include "engine/animation/Animator.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "flow/GameModeManager.h"
#include "robot/character/FirstPersonMover.h"
#include "ui/debug/DebugManager.h"
#include "upgrades/EnergySource.h"

namespace tarnwick
{

namespace
{
const EnergySource* energyOfPlayer()
{
    const Character* player = CharacterTracker::Instance()->GetPlayer();
    return player ? player->GetEnergySource() : nullptr;
}
} // namespace

void EnergyUI::Describe(TypeOf<EnergyUI>& type)
{
    type.Field("WidthPerEnergy", &EnergyUI::WidthPerEnergy).AtLeast(1);
    type.Field("FillImage", &EnergyUI::FillImage);
    type.Field("FillBGImage", &EnergyUI::FillBGImage);
    type.Field("GlowFill", &EnergyUI::GlowFill);
    type.Field("DividerTemplate", &EnergyUI::DividerTemplate);
    type.Field("ConsumeGlowHolderTemplate", &EnergyUI::ConsumeGlowHolderTemplate);
    type.Field("DividerContainer", &EnergyUI::DividerContainer);
    type.Field("InsufficientEnergyText", &EnergyUI::InsufficientEnergyText);
    type.Field("ActiveScale", &EnergyUI::ActiveScale);
    type.Field("InactiveScale", &EnergyUI::InactiveScale);
    type.Field("ScaleUpHash", &EnergyUI::ScaleUpHash);
    type.Field("ScaleDownHash", &EnergyUI::ScaleDownHash);
    type.Field("InsufficientLabelDuration", &EnergyUI::InsufficientLabelDuration);
    type.Field("CantJumpIcon", &EnergyUI::CantJumpIcon);
    type.Field("CantJumpShowHash", &EnergyUI::CantJumpShowHash);
    type.Field("CantJumpStartColor", &EnergyUI::CantJumpStartColor);
    type.Field("BarFillCantJumpColor", &EnergyUI::BarFillCantJumpColor);
    type.Field("GlowCantJumpColor", &EnergyUI::GlowCantJumpColor);
}

void EnergyUI::OnCreated()
{
    _barFillOriginalColor = FillBGImage->Tint;
    _glowOriginalColor = GlowFill->Find<Image>()->Tint;
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::CharacterAdded, this, &EnergyUI::onCharacterAdded);
    events.AddEventListener(GlobalEvents::InsufficientEnergyAttempt, this, &EnergyUI::onInsufficientEnergyAttempt);
    events.AddEventListener(GlobalEvents::ConsciousnessTransferStarted, this,
                            &EnergyUI::onConsciousnessTransferStarted);
    events.AddEventListener(GlobalEvents::MaxEnergyChanged, this, &EnergyUI::setupUI);
    for (Event<> name :
         {GlobalEvents::PlayerWeaponChanged, GlobalEvents::PlayerJetpackEngaged, GlobalEvents::PlayerJetpackDisengaged})
        events.AddEventListener(name, this, &EnergyUI::refreshSize);
    const std::pair<Event<>, const char*> refusals[] = {
        {GlobalEvents::PlayerTriedToChangeToDroppedBow, "Arm lost — two required for bow!"},
        {GlobalEvents::PlayerTriedToChangeToHammerWithNoArm, "Arm lost — two required for hammer!"},
        {GlobalEvents::PlayerTriedToKickWithLegDamage, "Need two legs to kick!"},
        {GlobalEvents::PlayerTriedKickingWithShield, "Can't kick with shield!"},
        {GlobalEvents::PhotoModeWaitingForKill, "Photo Mode Waiting for KILL! :D"}};
    for (const auto& refusal : refusals)
        events.AddEventListener(
            refusal.first,
            Callback<>(*this, [this, id = refusal.second]
                       { SetErrorLabelVisible(LocalizationManager::Instance()->GetTranslatedString(id)); }));
    setupUI();
}

void EnergyUI::Show()
{
    const DebugManager* debug = DebugManager::Instance();
    Self().SetActive(!(debug && debug->HideUI));
}

void EnergyUI::SetErrorLabelVisible(const std::string& text)
{
    InsufficientEnergyText->Text = text;
    InsufficientEnergyText->Self().SetActive(true);
    _timeToHideInsufficientEnergyLabel = Time().Now + InsufficientLabelDuration;
}

void EnergyUI::onCharacterAdded(Character* character)
{
    if (character->IsMainPlayer())
        setupUI();
}

void EnergyUI::onInsufficientEnergyAttempt(float)
{
    showGlow("InsufficientAmount");
    SetErrorLabelVisible(LocalizationManager::Instance()->GetTranslatedString("Not Enough Energy!"));
}

void EnergyUI::onConsciousnessTransferStarted()
{
    if (const EnergySource* energy = energyOfPlayer())
        _lastAmount = energy->GetCurrentEnergy();
    setupUI();
}

void EnergyUI::setupUI()
{
    const EnergySource* energy = energyOfPlayer();
    if (!energy)
        return;
    const float most = energy->GetMaxEnergy();
    DividerContainer->DestroyChildren();
    Find<Rectangle>()->SetWidth(WidthPerEnergy * most);
    for (float i = 1; i <= most - 1; ++i)
        App::Current()
            .World.Instantiate(*DividerTemplate, Placement(*DividerContainer))
            .SetAnchoredPosition({WidthPerEnergy * i, 0});
    FillImage->SetFillAmount(energy->GetCurrentEnergy() / most);
    _lastRenderedMaxEnergy = static_cast<int>(std::lrint(most));
}

/// Players whose robot is still being built or has fallen, and spectators, do not need the energy bar.
void EnergyUI::refreshFading()
{
    const Character* player = CharacterTracker::Instance()->GetPlayer();
    const FirstPersonMover* robot = CharacterTracker::Instance()->GetPlayerRobot();
    const bool isOfUse = player && player->IsAlive() && (!robot || robot->IsPlayerInputEnabled());
    if (std::exchange(_isOfUse, isOfUse) != isOfUse)
        Find<CanvasGroup>()->FadeTo(isOfUse ? 1 : 0, 0.25f);
}

void EnergyUI::OnFrame()
{
    refreshFading();
    if (Time().Now > _timeToHideInsufficientEnergyLabel)
        InsufficientEnergyText->Self().SetActive(false);
    const EnergySource* energy = energyOfPlayer();
    if (!energy)
        return;
    if (std::lrint(energy->GetMaxEnergy()) != _lastRenderedMaxEnergy)
        setupUI();
    const float now = energy->GetCurrentEnergy();
    FillImage->SetFillAmount(now / energy->GetMaxEnergy());
    GlowFill->SetWidth(std::max(0.0f, now * WidthPerEnergy - 2 * GlowFill->AnchoredPosition().X));
    if (now < std::exchange(_lastAmount, now))
        showGlow("Consume");
    refreshJumpWarning(now);
}

void EnergyUI::refreshJumpWarning(float energy)
{
    const bool warns = GameModeManager::ShouldJumpCostEnergy() && energy < AttackManager::Instance()->JumpEnergyCost;
    if (warns == CantJumpIcon->IsActiveSelf())
        return;
    CantJumpIcon->SetActive(warns);
    FillBGImage->Tint = warns ? BarFillCantJumpColor : _barFillOriginalColor;
    GlowFill->Find<Image>()->Tint = warns ? GlowCantJumpColor : _glowOriginalColor;
    if (!warns)
        return;
    CantJumpIcon->Find<Image>()->Tint = CantJumpStartColor;
    CantJumpIcon->Find<TweenMover>()->ImageAlphaTo(1, CantJumpShowHash);
}

void EnergyUI::showGlow(const std::string& animationName)
{
    if (Time().Now <= _lastShowGlow || !Self().IsActive())
        return;
    _lastShowGlow = Time().Now + 1;
    Object& glow = *ConsumeGlowHolderTemplate.InstantiateNewObject();
    glow.SetParent(&Self(), Keep::LocalPose);
    glow.Find<Animator>()->Play(animationName);
    glow.Find<DestroyPooledAfterWait>()->StartCountdown(1);
}

void EnergyUI::refreshSize()
{
    const FirstPersonMover* robot = CharacterTracker::Instance()->GetPlayerRobot();
    const bool isInUse = robot && (robot->HaveBowEquiped() || robot->IsJetpackEngaged());
    const Vector3 scale = Vector3::One() * (isInUse ? ActiveScale : InactiveScale);
    if (Self().IsActive())
        Find<TweenMover>()->ScaleTo(scale, isInUse ? ScaleUpHash : ScaleDownHash);
    else
        Self().SetLocalScale(scale);
}

} // namespace tarnwick

#include "story/space/BattleCruiserShields.h"
#include "ai/LevelEnemySpawner.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/animation/Animator.h"
#include "engine/physics/Collider.h"
#include "engine/render/MeshRenderer.h"
#include "flow/GameModeManager.h"
#include "story/space/BattleCruiserController.h"
#include "story/space/BattleCruiserShieldUI.h"
#include "story/space/SpaceCombatManager.h"
#include "ui/GameUIRoot.h"

namespace tarnwick
{

namespace
{
/// Seconds for which a broken shield still protects the ship.
constexpr double shieldGrace = 0.5;
constexpr double shieldFlickerTime = 0.3;
} // namespace

void BattleCruiserShields::Describe(TypeOf<BattleCruiserShields>& type)
{
    type.Field("ShieldRegenPerSec", &BattleCruiserShields::ShieldRegenPerSec);
    type.Field("ShieldDamageFromRamming", &BattleCruiserShields::ShieldDamageFromRamming);
    type.Field("ShieldDamagePerSecFromLaser", &BattleCruiserShields::ShieldDamagePerSecFromLaser);
    type.Field("ShieldRegenCooldown", &BattleCruiserShields::ShieldRegenCooldown);
    type.Field("ShieldRegenCooldownPlayer", &BattleCruiserShields::ShieldRegenCooldownPlayer);
    type.Field("ShieldRenderer", &BattleCruiserShields::ShieldRenderer);
    type.Field("ShieldAnimator", &BattleCruiserShields::ShieldAnimator);
    type.Field("ShieldUITemplate", &BattleCruiserShields::ShieldUITemplate);
    type.Field("IsBackupShield", &BattleCruiserShields::IsBackupShield);
    type.Field("PrimaryShields", &BattleCruiserShields::PrimaryShields);
}

void BattleCruiserShields::OnCreated()
{
    _shieldPower = IsBackupShield ? 0.0f : 1.0f;
    for (Collider* collider : Self().All<Collider>())
        _colliders.emplace_back(collider);
}

void BattleCruiserShields::Initialize(BattleCruiserController& owner)
{
    _owner = owner;
    tryCreateShieldUI();
    if (IsBackupShield && ShieldAnimator)
        ShieldAnimator->Play("Inactive");
    setCollidersActive(!IsBackupShield);
    refreshShieldVisuals();
    if (std::exchange(_hasAddedEventListeners, true))
        return;
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::CutsceneEntered, this, &BattleCruiserShields::destroyShieldUI);
    events.AddEventListener(GlobalEvents::CutsceneExited, this, &BattleCruiserShields::tryCreateShieldUI);
}

void BattleCruiserShields::OnDestroyed() { destroyShieldUI(); }

bool BattleCruiserShields::OwnerHasDied() const { return !_owner || !_owner->IsAttachedAndAlive(); }

bool BattleCruiserShields::isOnPlayersShip() const { return _owner && _owner->IsMainPlayer(); }

// --- Visuals ---

void BattleCruiserShields::tryCreateShieldUI()
{
    const GameUIRoot* panels = GameUIRoot::Instance();
    if (IsBackupShield || _shieldUI || !ShieldUITemplate || !panels || OwnerHasDied() || !isOnPlayersShip())
        return;
    _shieldUI = App::Current().World.Instantiate(*ShieldUITemplate, *panels->InstantiatedUIObject);
    _shieldUI->Initialize(*this);
}

void BattleCruiserShields::destroyShieldUI()
{
    if (_shieldUI)
        _shieldUI->Self().Destroy();
    _shieldUI = nullptr;
}

void BattleCruiserShields::refreshShieldVisuals()
{
    const bool isWaiting = IsBackupShield && PrimaryShields && PrimaryShields->HasShieldPower();
    setBrightness(isWaiting ? 0.1f : 0.2f + 0.6f * std::min(1.0f, _shieldPower));
}

void BattleCruiserShields::setBrightness(float power)
{
    if (ShieldRenderer && ShieldRenderer->Material && ShieldRenderer->Material->Number("_AllPower", -1) != power)
        ShieldRenderer->OwnMaterial().SetNumber("_AllPower", power);
}

void BattleCruiserShields::ShineAt(std::optional<Vector3> worldPosition)
{
    _struckDirection = worldPosition ? Self().PointToLocal(*worldPosition).Unit() : Vector3();
    _shine = 1;
}

void BattleCruiserShields::fadeShine()
{
    if (_shine <= 0 || !ShieldRenderer || !ShieldRenderer->Material)
        return;
    constexpr float fadesIn = 0.45f;
    _shine = std::max(0.0f, _shine - Time().Step / fadesIn);
    const Vector3 shown = _struckDirection * 0.5f + Vector3(0.5f, 0.5f, 0.5f);
    ShieldRenderer->OwnMaterial().SetColour("_Struck", {shown.X, shown.Y, shown.Z, _shine});
}

void BattleCruiserShields::PlayShipCollision()
{
    ShineAt({});
    if (ShieldAnimator)
        ShieldAnimator->Play("ShipCollision");
}

// --- Power ---

bool BattleCruiserShields::HasShieldPower() const
{
    return _shieldPower > 0 || Time().Now - _timeOfShieldLoss < shieldGrace;
}

void BattleCruiserShields::SetShieldPower(float shieldPower)
{
    _shieldPower = shieldPower;
    refreshShieldVisuals();
}

void BattleCruiserShields::DealShieldDamageFromLaser(float shieldDamageMultiplier)
{
    DealDamageToShield(ShieldDamagePerSecFromLaser * Time().Delta * shieldDamageMultiplier);
}

void BattleCruiserShields::TakeDamageFromMissile()
{
    if (!HasShieldPower())
        _timeOfShieldDamage = Time().Now;
    ShineAt({});
    DealDamageToShield(100);
    if (isOnPlayersShip())
        DispatchEvent(GlobalEvents::PlayerBattlecruiserLostShieldsFromMissile);
}

void BattleCruiserShields::DealDamageToShield(float amount)
{
    if (_shieldPower <= 0)
        return;
    if (const SpaceCombatManager* space = SpaceCombatManager::Instance(); space && isOnPlayersShip())
        amount *= GameModeManager::ShouldReduceSpaceCombatDifficulty()
                      ? space->ShieldDamageMultiplierNormalStoryMode
                      : space->ShieldDamageMultiplierOutsideNormalDifficulty;
    _shieldPower -= amount;
    _timeOfShieldDamage = Time().Now;
    if (ShieldAnimator)
        ShieldAnimator->SetBool("IsTakingDamage", true);
    if (_shieldPower >= 0)
        return refreshShieldVisuals();
    _shieldPower = 0;
    _timeOfShieldLoss = Time().Now;
    ShineAt({});
    if (ShieldAnimator)
        ShieldAnimator->Play("Shatter");
    constexpr float heardFarther = 3, deeper = 0.6f;
    AudioManager::Instance()->PlayAt("HammerHitShield", Position(), heardFarther, deeper);
    setBrightness(0.5f);
}

void BattleCruiserShields::OnPhysicsStep()
{
    fadeShine();
    if (OwnerHasDied())
        return;
    const double sinceDamage = Time().Now - _timeOfShieldDamage;
    if (ShieldAnimator && sinceDamage > shieldFlickerTime)
        ShieldAnimator->SetBool("IsTakingDamage", false);
    if (_shieldPower < 1 && sinceDamage > (isOnPlayersShip() ? ShieldRegenCooldownPlayer : ShieldRegenCooldown))
    {
        if (_shieldPower <= 0)
        {
            ShineAt({});
            if (ShieldAnimator)
                ShieldAnimator->Play("Activate");
        }
        _shieldPower = std::min(1.0f, _shieldPower + ShieldRegenPerSec * Time().Step);
        refreshShieldVisuals();
    }
    else if (PrimaryShields)
        refreshShieldVisuals();
    if (_isCollidersActive != HasShieldPower())
        setCollidersActive(!_isCollidersActive);
}

void BattleCruiserShields::setCollidersActive(bool value)
{
    _isCollidersActive = value;
    for (Collider* collider : _colliders)
        if (collider)
            collider->SetEnabled(value);
}

// --- In levels ---

void OverrideBattlecruiserShieldPower::Describe(TypeOf<OverrideBattlecruiserShieldPower>& type)
{
    type.Field("OverrideShieldPower", &OverrideBattlecruiserShieldPower::OverrideShieldPower).IncludeInLevelEditor();
}

void OverrideBattlecruiserShieldPower::OnFrame()
{
    if (OverrideShieldPower < 0 || GameModeManager::IsInLevelEditorOrTakingScreenshots())
        return;
    LevelEnemySpawner* spawner = Find<LevelEnemySpawner>();
    Character* enemy = spawner ? spawner->GetCharacter() : nullptr;
    BattleCruiserController* ship = enemy ? enemy->As<BattleCruiserController>() : nullptr;
    if (!ship || !ship->HasShields())
        return;
    ship->OverrideShieldPower(OverrideShieldPower);
    Destroy();
}

} // namespace tarnwick

#include "story/space/weapons/BattleCruiserMountedWeapon.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/util/CacheManager.h"
#include "core/util/PhysicsManager.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Camera.h"
#include "robot/body/MechBodyPart.h"
#include "story/CutSceneManager.h"
#include "story/space/BattleCruiserCharacterModel.h"
#include "story/space/BattleCruiserController.h"
#include "story/space/weapons/SpaceLaserReticule.h"
#include "ui/GameUIRoot.h"
#include "ui/UIManager.h"

namespace tarnwick
{

void BattleCruiserMountedWeapon::Describe(TypeOf<BattleCruiserMountedWeapon>& type)
{
    using Self = BattleCruiserMountedWeapon;
    type.Field("BattleCruiserWeaponType", &Self::BattleCruiserWeaponType);
    type.Field("DisableIfHasWeapon", &Self::DisableIfHasWeapon);
    type.Field("BodyPart", &Self::BodyPart);
    type.Field("ReticuleTemplate", &Self::ReticuleTemplate);
    type.Field("ActivationCooldown", &Self::ActivationCooldown);
    type.Field("FireOnKeyHeld", &Self::FireOnKeyHeld);
    type.Field("ConsumeEnergyForActivation", &Self::ConsumeEnergyForActivation);
    type.Field("MinEnergyToActivate", &Self::MinEnergyToActivate);
    type.Field("EnergyDrainPerSecond", &Self::EnergyDrainPerSecond);
    type.Field("FireWithSecondaryAttack", &Self::FireWithSecondaryAttack);
    type.Field("FireIndividually", &Self::FireIndividually);
    type.Field("DefaultFireTimeSortOrder", &Self::DefaultFireTimeSortOrder);
}

// --- Its place on the ship ---

void BattleCruiserMountedWeapon::Initialize(BattleCruiserController& owner)
{
    _owner = owner;
    _ownerCharacterModel = FindAbove<BattleCruiserCharacterModel>();
    const Kinds& equipped = owner.EquippedWeapons;
    const auto has = [&](tarnwick::BattleCruiserWeaponType kind)
    { return std::ranges::find(equipped, kind) != equipped.end(); };
    if (has(BattleCruiserWeaponType) && !has(DisableIfHasWeapon))
    {
        owner.BodyPartFullyRepaired.Add(this, &BattleCruiserMountedWeapon::onBodyPartFullyRepaired);
        setUpBodyPart(BodyPart);
    }
    else
    {
        Self().SetActive(false);
        if (BodyPart)
            BodyPart->Self().SetActive(false);
    }
    _originalForwardLocalEuler = Self().LocalEuler();
}

void BattleCruiserMountedWeapon::setUpBodyPart(MechBodyPart* bodyPart)
{
    if (bodyPart)
    {
        _originalBodyPartID = bodyPart->GetBodyPartID();
        listenToBodyPart(true);
    }
    listenToEvents(true);
    createReticule();
}

void BattleCruiserMountedWeapon::listenToBodyPart(bool listens)
{
    if (_hasAddedBodyPartEventListeners == listens || !BodyPart)
        return;
    _hasAddedBodyPartEventListeners = listens;
    if (listens)
    {
        BodyPart->BodyPartDamaged.Add(this, &BattleCruiserMountedWeapon::onBodyPartDamaged);
        BodyPart->BodyPartDisconnected.Add(this, &BattleCruiserMountedWeapon::onBodyPartDisconnected);
    }
    else
    {
        BodyPart->BodyPartDamaged.Remove(this, &BattleCruiserMountedWeapon::onBodyPartDamaged);
        BodyPart->BodyPartDisconnected.Remove(this, &BattleCruiserMountedWeapon::onBodyPartDisconnected);
    }
}

void BattleCruiserMountedWeapon::listenToEvents(bool listens)
{
    GlobalEventManager* events = GlobalEventManager::Instance();
    if (_hasAddedEventListeners == listens || !events)
        return;
    _hasAddedEventListeners = listens;
    using Self = BattleCruiserMountedWeapon;
    if (listens)
    {
        events->AddEventListener(GlobalEvents::CutsceneEntered, this, &Self::onCutsceneEntered);
        events->AddEventListener(GlobalEvents::CutsceneExited, this, &Self::onCutsceneExited);
        events->AddEventListener(GlobalEvents::PlayerInputEnabled, this, &Self::onPlayerInputEnabled);
    }
    else
    {
        events->RemoveEventListener(GlobalEvents::CutsceneEntered, this, &Self::onCutsceneEntered);
        events->RemoveEventListener(GlobalEvents::CutsceneExited, this, &Self::onCutsceneExited);
        events->RemoveEventListener(GlobalEvents::PlayerInputEnabled, this, &Self::onPlayerInputEnabled);
    }
}

void BattleCruiserMountedWeapon::onBodyPartDamaged(int, const Vector3&, Character*, DamageSourceType) { SetDamaged(); }

void BattleCruiserMountedWeapon::SetDamaged()
{
    _isDamaged = true;
    listenToBodyPart(false);
    listenToEvents(false);
    destroyReticule();
}

void BattleCruiserMountedWeapon::onBodyPartFullyRepaired(MechBodyPart& repairedBodyPart)
{
    if (!_isDamaged || repairedBodyPart.GetBodyPartID() != _originalBodyPartID)
        return;
    _hasAddedBodyPartEventListeners = false; // the part may have been replaced by another one
    BodyPart = repairedBodyPart;
    setUpBodyPart(&repairedBodyPart);
    _isDamaged = false;
}

void BattleCruiserMountedWeapon::OnDestroyed() { destroyReticule(); }

// --- Its reticule ---

void BattleCruiserMountedWeapon::createReticule()
{
    if (!_owner || !_owner->IsMainPlayer() || _reticule || !ReticuleTemplate)
        return;
    _reticule = App::Current().World.Instantiate(*ReticuleTemplate, *GameUIRoot::Instance()->InstantiatedUIObject);
    _reticule->Self().MakeFirst();
    _reticule->Initialize(*this);
}

void BattleCruiserMountedWeapon::destroyReticule()
{
    if (_reticule)
        _reticule->Self().Destroy();
    _reticule = nullptr;
}

void BattleCruiserMountedWeapon::onPlayerInputEnabled()
{
    if (!CutSceneManager::Instance()->IsInCutscene())
        createReticule();
}

void BattleCruiserMountedWeapon::updateForwardDirectionFromReticuleTarget()
{
    const Camera* camera = Camera::Main();
    if (!_reticule || !camera)
        return;
    constexpr float range = 2000;
    const Vector2 onScreen =
        UIManager::Instance()->GetViewportPositionFromAnchoredPosition(_reticule->GetAnchoredPosition());
    const Ray ray = camera->RayThroughViewport(onScreen);
    const Hit hit =
        App::Current().Get<Physics>().First(Cast::Along(ray.Origin, ray.Direction, range)
                                                .In(static_cast<uint32_t>(PhysicsManager::GetBodyPartHitBoxMask()))
                                                .WithTriggers());
    const bool isTarget = hit && (!hit.Body || CacheManager::GetCharacter(hit.Body->Self()) != _owner.Get());
    if (isTarget)
        Self().LookAt(hit.Point);
    else
        Self().SetLocalEuler(_originalForwardLocalEuler);
    _reticule->SetTargetInSights(isTarget);
}

// --- Firing ---

bool BattleCruiserMountedWeapon::CanAffordEnergyCost() const
{
    return _owner && _owner->CanAffordEnergyCost(MinEnergyToActivate);
}

bool BattleCruiserMountedWeapon::CanFireWeapon() const
{
    if (IsDamagedOrDisabled() || (ActivationCooldown > 0 && Time().Now <= _lastFireTime + ActivationCooldown))
        return false;
    return CanAffordEnergyCost();
}

void BattleCruiserMountedWeapon::FireWeapon(const Kinds& weaponsAlreadyFired)
{
    if (!CanFireWeapon())
        return;
    _lastFireTime = Time().Now;
    _isFiringWeapon = true;
    onFireWeaponStarted(weaponsAlreadyFired);
    if (ConsumeEnergyForActivation)
        _owner->ConsumeEnergy(MinEnergyToActivate);
}

int BattleCruiserMountedWeapon::CompareByFireTimeAscending(const BattleCruiserMountedWeapon& a,
                                                           const BattleCruiserMountedWeapon& b)
{
    if (a._lastFireTime != b._lastFireTime)
        return a._lastFireTime < b._lastFireTime ? -1 : 1;
    const int left = a.DefaultFireTimeSortOrder, right = b.DefaultFireTimeSortOrder;
    return left == right ? 0 : left < right ? -1 : 1;
}

bool BattleCruiserMountedWeapon::IsOwnerAimAssistOn() const
{
    return _owner && _owner->IsAttachedAndAlive() && _owner->IsAimAssistOn();
}

Vector3 BattleCruiserMountedWeapon::GetCharacterModelForwardDirection() const
{
    return _ownerCharacterModel ? _ownerCharacterModel->Forward() : Forward();
}

} // namespace tarnwick

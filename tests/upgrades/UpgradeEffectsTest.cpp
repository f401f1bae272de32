#include "ai/CharacterTracker.h"
#include "combat/ProjectileManager.h"
#include "combat/effects/FireManager.h"
#include "combat/projectiles/ArrowProjectile.h"
#include "combat/projectiles/Grenade.h"
#include "combat/weapons/BladeCutArea.h"
#include "combat/weapons/MeleeImpactArea.h"
#include "combat/weapons/SwordBlockArea.h"
#include "combat/weapons/WeaponModel.h"
#include "core/input/navigation/ControllerActionGlyph.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/physics/Collider.h"
#include "engine/ui/Image.h"
#include "level/hazards/FloorSpike.h"
#include "robot/body/MechBodyPart.h"
#include "robot/model/CharacterModel.h"
#include "tests/robot/character/Ring.h"
#include "upgrades/EnergySource.h"
#include "upgrades/UpgradeManager.h"
#include <bit>
#include <set>

namespace tarnwick
{

namespace
{
/// Notes which of the player's actions its robot is given, by their names in data/input/Controls.json.
class ActionsTaken : public Component
{
public:
    std::set<std::string> Names;

    void OnPhysicsStep() override // just before the robot reads its keys
    {
        constexpr const char* names[] = {"Jump", "Attack", "Attack", "Second Attack", "Second Attack", "Sprint", "Use",
                                         "Ability", "Next Ability", "Next Weapon", "Transfer",
                                         // No key is mapped to these, and the rest is for ships.
                                         nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr,
                                         nullptr, nullptr};
        static_assert(std::size(names) == sizeof(OneShotKeys), "Robots have a new key. Which action is it for?");
        const VirtualKeys& keys = Keys::Of(*Find<FirstPersonMover>());
        const auto pressed =
            std::bit_cast<std::array<bool, sizeof(OneShotKeys)>>(static_cast<const OneShotKeys&>(keys));
        for (size_t i = 0; i < pressed.size(); ++i)
            if (pressed[i] && names[i])
                Names.insert(names[i]);
        const std::pair<bool, const char*> held[] = {{keys._attackKeyHeld, "Attack"},
                                                     {keys._secondAttackKeyHeld, "Second Attack"},
                                                     {keys._jetpackKeyDown, "Sprint"},
                                                     {keys._isUseAbilityKeyHeld, "Ability"}};
        for (const auto& [isHeld, name] : held)
            if (isHeld)
                Names.insert(name);
    }

private:
    /// Only subclasses can see a robot's keys.
    struct Keys : FirstPersonMover
    {
        static const VirtualKeys& Of(const FirstPersonMover& robot) { return robot; }
    };
};

/// Tests real robots with and without each upgrade of the game's own tree. Whatever keys a test needs to use an
/// upgrade, thumbs must have buttons for them.
struct UpgradeEffectsTest : RingTest
{
    using enum UpgradeType;

    Object& Thumbs = App.World.Instantiate(*App.Resources.Template("panels/MobileControls"));

    void SetUp() override { App.Types.Add<ActionsTaken>(); }

    const Object& buttonFor(const std::string& action) const
    {
        return *Thumbs.FindNamed(action == "Sprint" ? "QuickMove" : Replace(action, " ", ""));
    }
    std::shared_ptr<Sprite> pictureFor(const std::string& action) const
    {
        return buttonFor(action).ChildNamed(action == "Sprint" ? "Jet" : "Icon")->Find<Image>()->Sprite;
    }

    /// Expects buttons for the actions that a robot has needed to use its new upgrade, and their pictures in the lesson
    /// that follows the purchase.
    void checkThumbs(UpgradeType kind, FirstPersonMover& robot)
    {
        SCOPED_TRACE(EnumName(kind));
        CharacterTracker::Instance()->SetPlayer(&robot);
        App.Frames();
        const std::set<std::string>& needed = robot.Find<ActionsTaken>()->Names;
        for (const std::string& action : needed)
            EXPECT_TRUE(buttonFor(action).IsActive()) << "there is no button for " << action;
        const std::string lesson = "panels/tutorials/" + Replace(EnumName(kind), "Unlock", "");
        if (!Files::FileExists("data/" + lesson + ".template"))
            return;
        std::set<std::string> taught;
        for (const ControllerActionGlyph* hint :
             App.Resources.Template(lesson)->AllBelow<ControllerActionGlyph>(Look::Everywhere))
        {
            taught.insert(hint->ActionName);
            EXPECT_TRUE(buttonFor(hint->ActionName).IsActive()) << "the lesson shows a missing button";
            EXPECT_EQ(hint->TouchPicture, pictureFor(hint->ActionName)) << hint->ActionName;
        }
        EXPECT_TRUE(std::ranges::includes(taught, needed)) << "the lesson does not show everything that one needs";
    }

    static void addWithRequirements(UpgradeLevels& owned, const UpgradeDescription* upgrade)
    {
        if (!upgrade)
            return;
        owned[upgrade->UpgradeType] = std::max(LevelIn(owned, upgrade->UpgradeType), upgrade->Level);
        addWithRequirements(owned, upgrade->Requirement);
        addWithRequirements(owned, upgrade->Requirement2);
    }

    /// A robot with nothing but the requirements of an upgrade must perform better once it has the upgrade.
    void tryBranch(UpgradeType root)
    {
        const UpgradeManager& shop = *UpgradeManager::Instance();
        const UpgradeLevels start = shop.CreateDefaultPlayerUpgrades();
        std::vector<UpgradeDescription*> offered{shop.GetUpgrade(root, 1)};
        for (size_t i = 0; i < offered.size(); ++i)
        {
            const UpgradeDescription& upgrade = *offered[i];
            for (UpgradeDescription* next : shop.GetVisibleUpgradesWithRequirement(&upgrade))
                offered.push_back(next);
            if (LevelIn(start, upgrade.UpgradeType) >= upgrade.Level)
                continue;
            UpgradeLevels owned = start;
            addWithRequirements(owned, upgrade.Requirement);
            addWithRequirements(owned, upgrade.Requirement2);
            const double before = score(upgrade.UpgradeType, owned);
            addWithRequirements(owned, &upgrade);
            const double after = score(upgrade.UpgradeType, owned, true);
            EXPECT_GT(after, before + std::abs(before) * 0.05) << upgrade.Name();
        }
    }

    /// Returns how well a robot performs at what that upgrade is for.
    double score(UpgradeType kind, const UpgradeLevels& owned, bool isOwned = false)
    {
        App.Chance.Seed(1); // otherwise a new upgrade would change the random numbers of all later ones
        _here.X = _here.X > 60 ? -60 : _here.X + 20;
        FirstPersonMover& robot = Spawn(AsList(owned), _here);
        robot.Self().Add<ActionsTaken>();
        const double result = trial(kind, robot);
        if (isOwned)
            checkThumbs(kind, robot);
        for (FirstPersonMover* one : App.World.All<FirstPersonMover>())
            one->Self().Destroy();
        return result;
    }

protected:
    double trial(UpgradeType kind, FirstPersonMover& robot)
    {
        EnergySource& energy = *robot.GetEnergySource();
        switch (kind)
        {
        case KickUnlock:
        case KickPower:
            return flightOfKicked(robot, 3.4f);
        case ShieldBash:
            return flightOfKicked(holding(robot, WeaponType::Spear), 7);
        case GetUp:
            robot.SetVerticalMovement(1);
            robot.SendFalling({0, 0, -1}, 1, 1, 0.5f, nullptr);
            return -secondsUntil([&] { return robot.IsGettingUpFromKick(); });
        case FireResistance:
            return -burnt(robot, FireManager::Instance()->GetFireSpreadDefinition(FireType::Weapon2));
        case BlockSwords:
            return sizeOfGuard(robot, WeaponType::Sword);
        case ShieldSize:
            return sizeOfGuard(holding(robot, WeaponType::Spear), WeaponType::Shield);
        case GoodForm:
            return -staggerAfterClash(opponent(20, {{SwordUnlock}, {BlockSwords}, {UnbalanceOpponentSword}}), robot,
                                      false);
        case UnbalanceOpponentSword:
        {
            FirstPersonMover& other = opponent(20, {{SwordUnlock}, {BlockSwords}});
            return staggerAfterClash(robot, other, false) + staggerAfterClash(other, robot, true);
        }
        case UnbalanceOpponentSpear:
            return staggerAfterClash(opponent(20, {{SwordUnlock}, {BlockSwords}}), holding(robot, WeaponType::Spear),
                                     true);
        case Hammer:
            return reach(robot, WeaponType::Hammer);
        case SpearUnlock:
            return reach(robot, WeaponType::Spear);
        case FireSword:
            return smoulders(robot);
        case FireHammer:
            return smoulders(holding(robot, WeaponType::Hammer));
        case FireSpear:
            return smoulders(holding(robot, WeaponType::Spear));
        case EmpHammer:
            return stuns(holding(robot, WeaponType::Hammer));
        case EMPSpear:
            return stuns(holding(robot, WeaponType::Spear));
        case EnergyCapacity:
            return energy.GetCurrentEnergy();
        case EnergyRecharge:
            energy.SetCurrentEnergy(0);
            App.RunFor(0.2);
            return energy.GetCurrentEnergy();
        case HammerSpikeWave:
            strike(holding(robot, WeaponType::Hammer));
            App.RunFor(1);
            return App.World.All<FloorSpike>(Look::Everywhere).size();
        case SmashJump:
            opponent(20).IsPlayerTeam = true;
            use(robot, kind);
            App.RunFor(0.5);
            return robot.Position().Y;
        case FlameBreath:
        case EnergyLaser:
            use(robot, kind);
            return woundsAfter(3.5, opponent(7));
        case SummonAlly:
            use(robot, kind);
            App.RunFor(3);
            return App.World.All<FirstPersonMover>().size();
        case ShootDownArrows:
        {
            ProjectileManager::Instance()->DestroyAllProjectiles();
            ArrowProjectile& arrow = ProjectileManager::Instance()->CreateInactiveArrow(false);
            arrow.StartFlying(_here + Vector3(3, 3, 30), {0, 0, -1}, false, nullptr);
            use(robot, kind);
            return !arrow.IsFlying();
        }
        case GiveArmor:
        {
            FirstPersonMover& friendOfHis = opponent(6);
            use(robot, kind);
            App.Frames(2);
            return friendOfHis.GetArmorPieces().size();
        }
        case Dash:
        case Jetpack:
            robot.SetJetPackKeyHeld(true);
            App.RunFor(1);
            return robot.Position().Z - _here.Z;
        case BowUnlock:
            return shoot(robot) ? 1 : 0;
        case ArrowWidth:
        {
            const BladeCutArea& blade = *shoot(robot)->BladeCutArea;
            return Distance(blade.EdgePoint1->Position(), blade.EdgePoint2->Position());
        }
        case FireArrow:
            return shoot(robot)->GetFireType() != FireType::None;
        case SeekingArrows:
            return -missedBy(robot, Spawn({}, _here + Vector3(4, 0, 30)));
        case AimTime:
            return slowedTime(robot);
        case FireGrenade:
            holding(robot, WeaponType::Grenade).SetAttackKeyDown(true);
            App.Frames(2);
            return App.World.All<Grenade>().size();
        case BlockArrows:
            return sentBack(robot, 0) + sentBack(robot, 50);
        default:
            ADD_FAILURE() << EnumName(kind) << " is offered, and nothing shows that it works";
            return 0;
        }
    }

    FirstPersonMover& opponent(float distance, Upgrades upgrades = {})
    {
        return Spawn(std::move(upgrades), _here + Vector3(0, 0, distance), 180);
    }
    FirstPersonMover& holding(FirstPersonMover& robot, WeaponType weapon)
    {
        robot.SetEquippedWeaponType(weapon, false);
        App.RunFor(0.3);
        return robot;
    }
    double secondsUntil(const std::function<bool()>& condition)
    {
        const double start = App.Time.Now;
        App.RunUntil(condition, 4);
        return App.Time.Now - start;
    }
    /// Does nothing if the robot does not have the ability.
    void use(FirstPersonMover& robot, UpgradeType ability)
    {
        for (int i = 0; i < 6 && robot.HasAbility(ability) && !robot.CurrentAbilityIs(ability); ++i)
            robot.SetNextAbilityButtonDown(true), App.Frames();
        if (!robot.CurrentAbilityIs(ability))
            return;
        robot.SetUseAbilityButtonDown(true);
        robot.SetUseAbilityButtonHeld(true);
        App.Frames();
        EXPECT_TRUE(robot.IsUsingAbility(ability)) << EnumName(ability);
    }
    double woundsAfter(double seconds, const FirstPersonMover& victim)
    {
        std::vector<Ref<MechBodyPart>> parts;
        for (MechBodyPart* part : victim.GetAllBodyParts())
            parts.emplace_back(part);
        App.RunFor(seconds);
        int voxels = 0;
        for (const MechBodyPart* part : parts)
            voxels += part ? part->GetNumDestroyedVoxels() : 100;
        return voxels;
    }
    void strike(FirstPersonMover& robot)
    {
        robot.SetAttackKeyDown(true);
        EXPECT_TRUE(App.RunUntil([&] { return robot.IsWeaponDamageActive(); }, 2));
    }
    double flightOfKicked(FirstPersonMover& robot, float distance)
    {
        const FirstPersonMover& victim = opponent(distance);
        robot.SetSecondAttackKeyDown(true);
        App.RunFor(1);
        return victim.HasFallenDown() ? Distance(victim.Position(), _here + Vector3(0, 0, distance)) : 0;
    }
    double burnt(FirstPersonMover& robot, const FireSpreadDefinition* fire)
    {
        const Ref<MechBodyPart> chest = robot.GetBodyPart(MechBodyPartType::Torso);
        for (const float height : {-0.4f, -0.2f, 0.0f, 0.2f, 0.4f}) // some flames go out by themselves
            chest->TrySetOnFire(chest->GetVolumeWorldCenterPosition() + Vector3(0, height, 0), fire,
                                DamageSourceType::Sword);
        App.RunFor(1);
        return chest->GetNumDestroyedVoxels();
    }
    static double sizeOfGuard(const FirstPersonMover& robot, WeaponType weapon)
    {
        const SwordBlockArea* guard = robot.GetCharacterModel()->GetWeaponModel(weapon)->FindBelow<SwordBlockArea>();
        if (!guard || !guard->Self().IsActive())
            return 0;
        const Vector3 size = guard->Find<Collider>()->Box().Size();
        return size.X * size.Y * size.Z;
    }
    /// Returns the time of the blocker if `ofBlocker`, otherwise that of the striker.
    double staggerAfterClash(FirstPersonMover& blocker, FirstPersonMover& striker, bool ofBlocker)
    {
        strike(striker);
        striker.OnSwordHitSword(blocker, nullptr, false);
        blocker.OnSwordHitSword(striker, nullptr, true);
        const FirstPersonMover& watched = ofBlocker ? blocker : striker;
        const double seconds = watched.IsUnbalanced() ? secondsUntil([&] { return !watched.IsUnbalanced(); }) : 0;
        App.RunFor(0.7);
        return seconds;
    }
    double reach(FirstPersonMover& robot, WeaponType weapon)
    {
        if (holding(robot, weapon).GetEquippedWeaponType() != weapon)
            return 0;
        strike(robot);
        const Collider& edge = *robot.GetEquippedWeaponModel()->MeleeImpactArea->Find<Collider>();
        float farthest = 0;
        for (; robot.IsWeaponDamageActive(); App.Frames())
            farthest = std::max(farthest, edge.Box().Max.Z - _here.Z);
        return farthest;
    }
    /// Returns after how many voxels the fire of its weapon has hardly any chance to spread further, or 0 if the stroke
    /// sets nothing on fire. The number of voxels that burn would depend on luck.
    double smoulders(FirstPersonMover& robot)
    {
        opponent(4.5f);
        strike(robot);
        App.RunFor(1); // by then, voxels that were only cut are gone
        const bool burns = std::ranges::any_of(App.World.All<MechBodyPart>(), [](const MechBodyPart* part)
                                               { return part->IsAnyVoxelWaitingtoBeDestroyed(); });
        const FireSpreadDefinition* fire = FireManager::Instance()->GetFireSpreadDefinition(
            robot.GetEquippedWeaponModel()->MeleeImpactArea->GetFireType());
        return burns && fire ? fire->StartSpreadProbability / fire->SpreadProbabilityDropOff : 0;
    }
    /// Returns its arrow just after the shot, or null.
    Found<ArrowProjectile> shoot(FirstPersonMover& robot)
    {
        holding(robot, WeaponType::Bow).SetAttackKeyHeld(true);
        App.RunFor(0.5);
        robot.SetAttackKeyHeld(false);
        App.Frames(2);
        return ProjectileManager::Instance()->GetClosestArrow(robot.Position());
    }
    double missedBy(FirstPersonMover& robot, const FirstPersonMover& target)
    {
        robot.IsPlayerTeam = true;
        const ArrowProjectile& arrow = *shoot(robot);
        float nearest = 100;
        for (; arrow.IsFlying() && arrow.Position().Z < target.Position().Z; App.Frames())
            nearest = std::min(nearest, (arrow.Position() - target.Position()).Flat().Length());
        return nearest;
    }
    double slowedTime(FirstPersonMover& robot)
    {
        CharacterTracker::Instance()->SetPlayer(&robot);
        holding(robot, WeaponType::Bow).SetAttackKeyHeld(true);
        App.RunFor(0.3);
        robot.SetSecondAttackKeyDown(true);
        App.Frames(2);
        const float scale = App.Time.Scale;
        robot.SetAttackKeyHeld(false);
        App.RunFor(0.5);
        EXPECT_EQ(App.Time.Scale, 1) << "time stays slow when the arrow is gone";
        return 1 / scale;
    }
    /// Shoots an arrow at the robot, from this many degrees to its side.
    bool sentBack(FirstPersonMover& robot, float side)
    {
        const Vector3 from = Quaternion::AroundAxis(side, Vector3::Up()) * Vector3(0, 0, 12);
        ArrowProjectile& arrow = ProjectileManager::Instance()->CreateInactiveArrow(false);
        arrow.StartFlying(_here + from + Vector3(0, 2.4f, 0), -from.Unit(), false, nullptr, false, App.Time.ServerFrame,
                          0);
        const bool isBack = App.RunUntil([&] { return arrow.GetOwner() == &robot; }, 0.4);
        arrow.DestroyProjectile();
        App.RunFor(0.5);
        return isBack;
    }
    bool stuns(FirstPersonMover& robot)
    {
        const FirstPersonMover& victim = opponent(4, {{Armor}});
        strike(robot);
        return App.RunUntil([&]() -> bool { return victim.GetState()->IsStunned; }, 0.6) &&
               victim.GetBodyPartTypesCoveredByArmor().empty();
    }

    Vector3 _here{-80, 0, -20};
};
} // namespace

TEST_F(UpgradeEffectsTest, FireResistanceReachesAShieldThatIsNotInHand)
{
    const auto burntShield = [&](UpgradeType more)
    {
        App.Chance.Seed(1);
        FirstPersonMover& robot = Spawn({{Hammer}, {SpearUnlock}, {ShieldSize}, {more}});
        EXPECT_EQ(robot.GetEquippedWeaponType(), WeaponType::Hammer);
        holding(robot, WeaponType::Spear);
        MechBodyPart& shield = *robot.GetCharacterModel()
                                    ->GetWeaponModel(WeaponType::Shield)
                                    ->Self()
                                    .FindNamed("ShieldPlate")
                                    ->FindBelow<MechBodyPart>();
        for (int voxel : shield.GetLivingVoxels())
            if (voxel % 40 == 0)
                shield.TrySetOnFire(voxel, FireManager::Instance()->GetFireSpreadDefinition(FireType::Weapon2),
                                    DamageSourceType::Sword);
        App.RunFor(1);
        const int lost = shield.GetNumDestroyedVoxels();
        robot.Self().Destroy();
        return lost;
    };
    const int usual = burntShield(KickUnlock);
    EXPECT_LT(burntShield(FireResistance), usual * 0.8);
}

// One test for each root of the tree.
TEST_F(UpgradeEffectsTest, Legs) { tryBranch(KickUnlock); }
TEST_F(UpgradeEffectsTest, Sword) { tryBranch(SwordUnlock); }
TEST_F(UpgradeEffectsTest, Hammer) { tryBranch(Hammer); }
TEST_F(UpgradeEffectsTest, Spear) { tryBranch(SpearUnlock); }
TEST_F(UpgradeEffectsTest, Energy) { tryBranch(EnergyCapacity); }
TEST_F(UpgradeEffectsTest, Speed) { tryBranch(Dash); }

} // namespace tarnwick

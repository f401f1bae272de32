#pragma once
#include "combat/WeaponType.h"
#include "engine/describe/Asset.h"
#include "engine/describe/TypeOf.h"
#include "net/schema/UpgradeType.h"
#include <array>
#include <span>

namespace tarnwick
{

class App;

/// What the attack key does while it is in hand.
enum class WeaponUse
{
    Unknown, ///< never: each record has to say it
    Melee,
    Bow,
    Grenade,
    Companion ///< nothing, for it is only ever shown beside another one
};

/// How the upper body moves. WeaponManager has an animator for each.
enum class WeaponMoves
{
    Default,
    Hammer,
    Spear,
    DualWielding
};

/// What WeaponAITuningManager changes in the mind of a robot that takes it in hand.
enum class WeaponTuning
{
    Nothing,
    Sword,
    Bow,
    Hammer ///< by the level of its upgrade
};

/// All that sets one kind of weapon apart from the others: a record in data/weapons, under the name of its WeaponType.
/// The template beside it is what it looks like and hits with.
struct WeaponKind : Asset
{
    /// None for empty hands.
    WeaponType Type = WeaponType::None;

    // How a robot comes by it.
    UpgradeType Upgrade = UpgradeType::None;
    /// 1 to 5: the key of that number takes it in hand, and no other kind. 0: only the key that goes round all weapons.
    int KeyNumber = 0;

    // Attacks.
    WeaponUse Use = WeaponUse::Unknown;
    /// Seconds from the beginning of a stroke to the next; players who fight one another may have to wait longer.
    float StrokeTime = 0, StrokeTimeAmongPlayers = 0;
    bool StrikesOnlyForward = false;
    /// With an engaged jetpack a stroke becomes a charge.
    bool ChargesInFlight = false;
    /// It can strike from the back of a mount, whose mind then rides past its enemies.
    bool StrikesFromMounts = false;
    /// Degrees by which its robot may turn during a stroke, where that is limited; 0 for any.
    float MostTurnInStroke = 0;
    /// There, turning back ends the stroke as well.
    bool MustNotTurnBack = false;
    /// Like a hammer, it sways at rest, slows its robot's turns during a stroke, and keeps it from looking far up.
    bool IsHeavy = false;
    /// Upgrades by which it sets on fire, and stuns.
    UpgradeType FireUpgrade = UpgradeType::None, EMPUpgrade = UpgradeType::None;

    // Parrying.
    /// The upgrade by which it throws opponents off balance.
    UpgradeType UnbalanceUpgrade = UpgradeType::None;
    bool DeflectsProjectiles = false;
    /// It sounds like steel, not like a shield.
    bool RingsWhenParrying = false;

    // Arms. It is lost with each that it needs.
    bool NeedsRightArm = false, NeedsLeftArm = false;
    /// Enough to fight on without the left arm.
    bool IsOneHanded = false;

    // How it is shown.
    WeaponMoves Moves = WeaponMoves::Default;
    /// The parameter of animators that is true while it is in hand. What moves like a sword shares HasSword with it.
    std::string AnimatorFlag;

    WeaponTuning AITuning = WeaponTuning::Nothing;

    static void Describe(TypeOf<WeaponKind>& type);
};

/// The records of all kinds in an array, because robots ask for them several times a tick. It never moves: keep a
/// reference to it.
class WeaponKinds
{
public:
    /// Those of this App.
    static const WeaponKinds& All();
    /// Reads them when the game starts, and throws when one is missing or says too little.
    static void Read(App& app);

    const WeaponKind& operator[](WeaponType type) const { return _records[static_cast<size_t>(type)]; }
    /// In the order of their numbers, without empty hands.
    std::span<const WeaponKind> Each() const { return {_records.data() + 1, _count}; }

private:
    /// As many as the four bits can tell apart in which other peers are sent the weapon in hand.
    std::array<WeaponKind, 16> _records;
    size_t _count = 0;
};

} // namespace tarnwick

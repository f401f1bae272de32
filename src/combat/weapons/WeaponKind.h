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

/// What the attack key does while the weapon is equipped.
enum class WeaponUse
{
    Unknown, ///< invalid: every record must set its use
    Melee,
    Bow,
    Grenade,
    Companion ///< does nothing: only shown together with another weapon
};

/// How the upper body moves. WeaponManager has an animator for each value.
enum class WeaponMoves
{
    Default,
    Hammer,
    Spear,
    DualWielding
};

/// What WeaponAITuningManager changes in the AI of a robot that equips the weapon.
enum class WeaponTuning
{
    Nothing,
    Sword,
    Bow,
    Hammer ///< depends on the level of the hammer upgrade
};

/// Everything that distinguishes one kind of weapon from the others. Stored as a record in data/weapons, under the name
/// of its WeaponType. The template next to the record contains its model and hit volume.
struct WeaponKind : Asset
{
    /// `None` for empty hands.
    WeaponType Type = WeaponType::None;

    // How a robot gets it.
    UpgradeType Upgrade = UpgradeType::None;
    /// The number key that equips it, 1 to 5. Each key belongs to one kind only. With 0, players can only reach it with
    /// the key that cycles through all weapons.
    int KeyNumber = 0;

    // Attacks.
    WeaponUse Use = WeaponUse::Unknown;
    /// Seconds from the start of one stroke to the start of the next. Players fighting each other may have to wait
    /// longer.
    float StrokeTime = 0, StrokeTimeAmongPlayers = 0;
    bool StrikesOnlyForward = false;
    /// If true, a stroke with the jetpack on becomes a charge.
    bool ChargesInFlight = false;
    /// Can be used from the back of a mount. The mount's AI then rides past its enemies.
    bool StrikesFromMounts = false;
    /// How far its robot can turn during a stroke, in degrees. 0 for no limit.
    float MostTurnInStroke = 0;
    /// If the turn is limited, turning back also ends the stroke.
    bool MustNotTurnBack = false;
    /// A heavy weapon sways at rest, slows its robot's turns during a stroke, and keeps the robot from looking far up.
    bool IsHeavy = false;
    /// Upgrades that make it set things on fire, and stun.
    UpgradeType FireUpgrade = UpgradeType::None, EMPUpgrade = UpgradeType::None;

    // Parrying.
    /// The upgrade that makes a parry throw opponents off balance.
    UpgradeType UnbalanceUpgrade = UpgradeType::None;
    bool DeflectsProjectiles = false;
    /// If true, a parry sounds like steel instead of a shield.
    bool RingsWhenParrying = false;

    // Arms. The weapon is lost together with any arm that it needs.
    bool NeedsRightArm = false, NeedsLeftArm = false;
    /// If true, a robot that has lost its left arm can continue to fight with it.
    bool IsOneHanded = false;

    // Appearance.
    WeaponMoves Moves = WeaponMoves::Default;
    /// The animator parameter that is true while it is equipped. All weapons that move like a sword share HasSword.
    std::string AnimatorFlag;

    WeaponTuning AITuning = WeaponTuning::Nothing;

    static void Describe(TypeOf<WeaponKind>& type);
};

/// The records of all kinds of weapon. They are in an array because robots read them several times per tick. The array
/// never moves, so references to it stay valid.
class WeaponKinds
{
public:
    /// Returns the records of the current App.
    static const WeaponKinds& All();
    /// Reads the records at startup. Throws if one is missing or incomplete.
    static void Read(App& app);

    const WeaponKind& operator[](WeaponType type) const { return _records[static_cast<size_t>(type)]; }
    /// Ordered by number, without empty hands.
    std::span<const WeaponKind> Each() const { return {_records.data() + 1, _count}; }

private:
    /// 16 entries, since the equipped weapon is sent to other peers in four bits.
    std::array<WeaponKind, 16> _records;
    size_t _count = 0;
};

} // namespace tarnwick

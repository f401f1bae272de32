#include "engine/describe/EnumNames.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/runner/Apart.h"
#include "tests/support/game/SparringFloor.h"
#include "tests/support/game/pilot/Pilot.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
EACH_TEST_RUNS_APART;

struct Duels
{
    int Won = 0, Lost = 0, WonButHurt = 0;
    /// What the fights have cost the pilot. A wound counts as a quarter of a life.
    float Toll() const { return static_cast<float>(Lost) + static_cast<float>(WonButHurt) / 4; }
};

bool lives(const FirstPersonMover* robot) { return robot && robot->IsAlive(); }

/// Lets the pilot fight this kind of enemy with nothing but a sword.
Duels duel(EnemyType kind, int fights)
{
    Duels duels;
    for (int seed = 1; seed <= fights; ++seed)
    {
        SparringFloor floor;
        Pilot pilot(floor, {.Seed = static_cast<uint64_t>(seed)});
        const Ref<FirstPersonMover> enemy = floor.Spawn(kind, {pilot.Whim.Float(-8, 8), 0, 55});
        for (int frame = 0; frame < 60 * 60 && lives(floor.Player) && lives(enemy); ++frame)
        {
            pilot.Fighter.Fight(*floor.Player);
            pilot.Frame();
        }
        duels.Lost += !lives(floor.Player);
        if (lives(floor.Player) && !lives(enemy))
        {
            ++duels.Won;
            duels.WonButHurt += floor.Player->HasTakenDamage();
        }
    }
    return duels;
}

TEST(RanksTest, ThePilotBeatsTheFirstSwordsmanAndFaresWorseWithTheFifth)
{
    const Duels first = duel(EnemyType::Swordsman1, 5);
    EXPECT_GE(first.Won, 4);
    EXPECT_GT(duel(EnemyType::Swordsman5, 4).Lost, first.Lost);
}

TEST(RanksTest, ANewcomerWhoOnlyRunsUpAndClicksBeatsTheFirstSwordsman)
{
    const int fights = std::getenv("TARNWICK_LONG") ? 60 : 5;
    int won = 0;
    for (int seed = 1; seed <= fights; ++seed)
    {
        SparringFloor floor;
        Pilot pilot(floor, {.Seed = static_cast<uint64_t>(seed)});
        const Ref<FirstPersonMover> enemy = floor.Spawn(EnemyType::Swordsman1, {pilot.Whim.Float(-8, 8), 0, 55});
        const float guessedReach = pilot.Whim.Float(3.5f, 9);
        for (int frame = 0, nextClick = 0; frame < 60 * 30 && lives(floor.Player) && lives(enemy); ++frame)
        {
            const Vector3 way = enemy->Position() - floor.Player->Position();
            pilot.Hands.Look(*floor.Player, YawOf(way));
            pilot.Hands.Step(0, way.Length() > 3);
            if (way.Length() < guessedReach && frame > nextClick)
            {
                pilot.Hands.Strike();
                nextClick = frame + pilot.Whim.Int(20, 50);
            }
            pilot.Frame();
        }
        won += lives(floor.Player) && !lives(enemy);
    }
    EXPECT_GE(won, fights * 19 / 20);
}

TEST(RanksTest, EachRankCostsThePilotMoreThanTheOneBefore)
{
    if (!std::getenv("TARNWICK_LONG"))
        GTEST_SKIP() << "./test --long";
    using enum EnemyType;
    const std::vector<EnemyType> families[] = {{Swordsman1, Swordsman2, Swordsman3, Swordsman4, Swordsman5},
                                               {Hammer1, Hammer2, Hammer3, Hammer5},
                                               {Hammer1, JetpackHammer},
                                               {Spear1, Spear2, Spear3, Spear4, Spear5},
                                               {JetpackSpear1, JetpackSpear2},
                                               {Sprinter1, Sprinter2}};
    for (const std::vector<EnemyType>& family : families)
    {
        float before = -1;
        for (const EnemyType kind : family)
        {
            const Duels duels = duel(kind, 40);
            std::cout << EnumName(kind) << ": won " << duels.Won << " (" << duels.WonButHurt << " of them hurt), lost "
                      << duels.Lost << std::endl;
            EXPECT_GT(duels.Toll(), std::exchange(before, duels.Toll())) << EnumName(kind);
        }
    }
}
} // namespace

} // namespace tarnwick

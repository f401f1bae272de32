#include "core/foundation/GlobalEventManager.h"
#include "core/util/PhysicsManager.h"
#include "engine/base/Text.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/Physics.h"
#include "level/document/LevelEditorDataManager.h"
#include "level/document/LevelEditorLevelData.h"
#include "level/movers/SlidingDoor.h"
#include "level/sections/LevelSection.h"
#include "level/sections/LevelSectionManager.h"
#include "level/sections/SectionMember.h"
#include "level/triggers/EnableAITrigger.h"
#include "level/triggers/SmallReceivers.h"
#include "tests/robot/character/Stage.h"
#include "tests/runner/Apart.h"
#include <gtest/gtest.h>
#include <queue>

namespace tarnwick
{

EACH_TEST_RUNS_APART;

namespace
{
/// Finds where a player who runs, jumps and flies can get without touching a particular zone. It searches in steps of
/// one unit: sideways, up, and along the way through the zone. A jetpack keeps its height, but does not climb.
class WayPast
{
public:
    WayPast(const EnableAITrigger& zone, uint32_t ground) : _box(zone.Find<BoxCollider>()->Box()), _ground(ground)
    {
        const Vector3 size = _box.Max - _box.Min;
        if (size.X < size.Z)
            std::swap(_along, _aside);
        _half = Dot(size, _aside) / 2, _depth = Dot(size, _along) / 2;
    }
    bool Exists()
    {
        const int before = -static_cast<int>(_depth) - 2;
        // starting in the middle
        for (int aside = 0; aside < _half && _next.empty(); aside = aside > 0 ? -aside : 1 - aside)
            for (int up = 0; up < 4 && _next.empty(); ++up)
                reach({aside, up, before}, feet({aside, up, before}).Y);
        EXPECT_FALSE(_next.empty()) << "nobody can stand before it";
        while (!_next.empty())
        {
            const auto [ceiling, cell] = _next.top();
            _next.pop();
            const auto [aside, up, along] = cell;
            if (along > _depth + 2 && std::abs(aside) <= _half && up >= 0 && up < 4)
                return true;
            for (const int step : {-1, 1})
            {
                reach({aside + step, up, along}, ceiling);
                reach({aside, up, along + step}, ceiling);
            }
            reach({aside, up + 1, along}, ceiling);
            reach({aside, up - 1, along}, feet({aside, up - 1, along}).Y);
        }
        return false;
    }

private:
    using Cell = std::array<int, 3>;

    Vector3 feet(const Cell& cell) const
    {
        const Vector3 middle = (_box.Min + _box.Max) * 0.5f;
        return Vector3(middle.X, _box.Min.Y + 1.05f + static_cast<float>(cell[1]), middle.Z) +
               _aside * static_cast<float>(cell[0]) + _along * static_cast<float>(cell[2]);
    }
    Hit touch(const Vector3& from, float length, float radius) const
    {
        return App::Current().Get<Physics>().First(Cast::Along(from, -Vector3::Up(), length).Ball(radius).In(_ground));
    }
    void reach(const Cell& cell, float ceiling)
    {
        constexpr float radius = 0.9f, height = 4.3f, jump = 3.8f, farthestFlight = 100;
        const Vector3 at = feet(cell);
        const auto [aside, up, along] = cell;
        const bool isInZone = std::abs(aside) < _half + radius && std::abs(along) < _depth + radius &&
                              at.Y < _box.Max.Y && at.Y + height > _box.Min.Y;
        if (isInZone || at.Y > ceiling || up < -8 || std::abs(along) > _depth + 14 ||
            std::abs(aside) > std::min(_half + 20, farthestFlight))
            return;
        for (const float part : {1.0f, 2.1f, 3.3f})
            if (touch(at + Vector3(0, part, 0), 0.01f, 0.8f))
                return;
        if (const Hit below = touch(at + Vector3::Up(), 2.2f, 0.4f))
            ceiling = std::max(ceiling, below.Point.Y + jump);
        float& known = _ceilings.try_emplace(cell, -1e9f).first->second;
        if (known < ceiling)
            _next.push({known = ceiling, cell});
    }

    Bounds _box;
    uint32_t _ground;
    Vector3 _along{0, 0, 1}, _aside{1, 0, 0};
    float _half = 0, _depth = 0;
    std::map<Cell, float> _ceilings;
    std::priority_queue<std::pair<float, Cell>> _next;
};

class JourneysTest : public testing::TestWithParam<const char*>
{
protected:
    /// Shows all sections, and opens all doors.
    static Object& build(GameApp& app)
    {
        app.World.Instantiate(*app.Resources.Template("effects/Combat"));
        Object& root = app.World.Create("Level");
        LevelEditorDataManager::DeserializeInto(root, LevelEditorLevelData::LoadBuiltIn(GetParam())).Advance();
        root.SetPosition({0, 1000, 0}); // above the floor of the stage
        app.Frames(2);
        DispatchEvent(GlobalEvents::LevelSpawned);
        LevelSectionManager::Instance()->SetAllShowing(true);
        for (SlidingDoor* door : root.AllBelow<SlidingDoor>(Look::Everywhere))
            door->DoorCollider->SetActive(false);
        app.RunFor(1.5); // until everything has grown, and each checkpoint has shown what belongs to it
        return root;
    }
};

TEST_P(JourneysTest, NobodyGetsPastAZoneThatBringsWhatComesNext)
{
    SoloStage stage;
    GameApp& app = stage.Own;
    Object& root = build(app);
    for (const LevelSection* section : root.AllBelow<LevelSection>(Look::Everywhere))
        if (section->SectionName.ends_with("Gone")) // a wall that appears once everybody has passed
            LevelSectionManager::Instance()->SetShowing(*section, false);
    app.Frames(2);

    std::string bringers;
    for (const LevelSection* section : root.AllBelow<LevelSection>(Look::Everywhere))
        bringers += section->EnableOnTriggers + ",";
    int tried = 0;
    for (const EnableAITrigger* zone : root.AllBelow<EnableAITrigger>(Look::Everywhere))
    {
        // Exceptions: "booth" is triggered by the mind instead of its body, "aboard" is the tram itself, and "climb" is
        // entered from below.
        if (zone->IgnorePlayerEntering || bringers.find(zone->ZoneID) == std::string::npos ||
            zone->DisplayName == "booth" || zone->DisplayName == "aboard" || zone->DisplayName == "climb")
            continue;
        SCOPED_TRACE(zone->DisplayName);
        EXPECT_FALSE(WayPast(*zone, app.Layers.Mask({"Environment", "CharacterOnlyCollider", "Default"})).Exists());
        ++tried;
    }
    EXPECT_GT(tried, 6);
}

/// As soon as the first door of a lock opens, players see its other end. If the second door only appeared with the next
/// place, there would be a hole.
TEST_P(JourneysTest, EachLockHasBothDoorsFromTheBeginning)
{
    SoloStage stage;
    const std::vector<SlidingDoor*> doors = build(stage.Own).AllBelow<SlidingDoor>(Look::Everywhere);
    const auto sectionsOf = [](const Component& thing)
    {
        const SectionMember* member = thing.FindAbove<SectionMember>();
        return member ? member->Sections : std::string();
    };
    for (const SlidingDoor* first : doors)
        for (const SlidingDoor* second : doors)
            if (constexpr Vector3 lock(0, 0, 14); Distance(first->Position() + lock, second->Position()) < 0.1f)
            {
                const Vector3 middle = first->Position() + lock / 2;
                const Hit floor = PhysicsManager::FindWallOrFloor(Cast::Along(middle, -Vector3::Up(), 1));
                ASSERT_TRUE(floor);
                EXPECT_EQ(sectionsOf(*second), sectionsOf(*floor.Who)) << "the lock at z = " << middle.Z;
                EXPECT_TRUE(first->PlayCloseSounds && second->PlayCloseSounds)
                    << "a door shuts silently behind players";
            }
}

/// A zone "back…" only fires when a run continues. Any other second occasion would repeat the lines.
TEST_P(JourneysTest, NobodySaysTheSameTwice)
{
    SoloStage stage;
    const Object& root = build(stage.Own);
    std::set<std::string> occasions;
    for (const LevelEditorBaseTrigger* zone : root.AllBelow<LevelEditorBaseTrigger>(Look::Everywhere))
        if (!zone->DisplayName.starts_with("back"))
            occasions.insert(zone->ZoneID);
    const auto speeches = root.AllBelow<TriggeredSpeechSequence>(Look::Everywhere);
    EXPECT_GT(speeches.size(), 6);
    for (const TriggeredSpeechSequence* speech : speeches)
        EXPECT_EQ(std::ranges::count_if(Split(speech->StartTriggers, ','),
                                        [&](const std::string& zone) { return occasions.contains(zone); }),
                  1)
            << speech->DialogueID;
}

/// Saves list the sections that are shown. The id of a section without a name, or with the name of another one, changes
/// whenever the level does.
TEST_P(JourneysTest, EachSectionHasANameOfItsOwn)
{
    GameApp app;
    const std::shared_ptr<LevelEditorLevelData> level = LevelEditorLevelData::LoadBuiltIn(GetParam());
    int sections = 0;
    for (const LevelEditorLevelObject& object : level->RootLevelObject->Children)
        if (object.CustomInspectorStringValues)
            for (const auto& value : *object.CustomInspectorStringValues)
                if (value->FieldName == "SectionName")
                {
                    EXPECT_FALSE(value->Value->starts_with("Section") || value->Value->find(' ') != std::string::npos)
                        << *value->Value << " needs a name of its own. See Journeys in docs/levels.md.";
                    ++sections;
                }
    EXPECT_GT(sections, 0);
}

INSTANTIATE_TEST_SUITE_P(Story, JourneysTest, testing::Values("story/Tower", "story/Cruiser", "story/Home"),
                         [](const auto& info) { return std::string(info.param).substr(6); });
} // namespace

} // namespace tarnwick

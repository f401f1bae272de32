#include "engine/base/Files.h"
#include "level/document/LevelEditorDataManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/timeline/AnimatedPropertyTrack.h"
#include "level/triggers/LevelEditorBaseTrigger.h"
#include "net/schema/LevelObjectEvents.h"
#include "tools/levels/LevelStage.h"
#include "tools/levels/Library.h"
#include <climits>
#include <gtest/gtest.h>
#include <unistd.h>

namespace tarnwick
{

namespace
{
/// Creates levels as a hostile or broken editor would: from everything in the library, with nonsensical values.
class LevelMangler
{
public:
    explicit LevelMangler(uint64_t seed) : _chance(seed) {}

    std::string Next()
    {
        LevelEditorLevelData level;
        level.DifficultyConfigurations.emplace_back().AddEnemyToCount(EnemyType::Swordsman1, true);
        for (int count = _chance.Int(1, 9); count > 0; --count)
            (level.RootLevelObject ? *level.RootLevelObject : level.RootLevelObject.emplace())
                .Children.push_back(object());
        if (oneIn(2))
            return level.ToJson();
        Node tree = ParseJson(level.ToJson());
        std::vector<Node*> nodes;
        collect(tree, nodes);
        *any(nodes) = oneIn(2) ? Node(*any(nodes))
                               : ParseJson(any<const char*>({"null", "[]", "{}", "-1", "1e39", "0.5", "true", "\"NaN\"",
                                                             "\"\"", "18446744073709551615", "\"Character, Tarnwick\"",
                                                             "\"../x\"", "[null]", "{\"$values\":[null,null]}"}));
        std::string text = WriteJson(tree);
        if (oneIn(5))
            text[below(text.size())] = static_cast<char>(_chance.Int(0, 256));
        return oneIn(20) ? text.substr(0, below(text.size())) : text;
    }

private:
    bool oneIn(int count) { return _chance.Int(0, count) == 0; }
    size_t below(size_t count) { return static_cast<size_t>(_chance.Int(0, static_cast<int>(count))); }
    template <class T>
    T any(const std::vector<T>& choice)
    {
        return choice[below(choice.size())];
    }
    float number(float most)
    {
        return std::clamp(any<float>({0, 1, -1, 0.5f, 3, 40, 1e-6f, 1e-40f, 999, -1e9f, 3e38f}), -most, most);
    }
    static void collect(Node& node, std::vector<Node*>& all)
    {
        all.push_back(&node);
        for (Node& item : node.Items())
            collect(item, all);
        for (Node::Member& member : node.Members())
            collect(member.second, all);
    }

    LevelEditorLevelObject object()
    {
        const Placeable& thing = *_library.Find(any(_names));
        LevelEditorLevelObject node{.UniqueIndex = _chance.Int(-1, 6), .LevelObjectEntry = thing.Entry};
        node.Transform = {{0, 0, 0}, {0, 0, 0, 1}, {1, 1, 1}};
        for (auto [numbers, most] : {std::pair<std::span<float>, float>(node.Transform.Position, 1e5f),
                                     {node.Transform.Rotation, 10},
                                     {node.Transform.Scale, 1e5f}})
            if (oneIn(3))
                for (float& one : numbers)
                    one = number(most);
        node.SetValues(thing.Values());
        for (const auto& value : *node.CustomInspectorFloatValues)
            value->Value = oneIn(2) ? value->Value : number(3e38f);
        for (const auto& value : *node.CustomInspectorIntValues)
            value->Value = oneIn(2) ? value->Value : any<int>({-1, 0, 1, 3, 77, INT_MAX, INT_MIN});
        for (const auto& value : *node.CustomInspectorBoolValues)
            value->Value = oneIn(2);
        for (const auto& value : *node.CustomInspectorColorValues)
            value->Value = {number(3e38f), number(3e38f), number(3e38f), number(3e38f)};
        // Uses so few ids that zones, sections and receivers refer to each other, and to themselves.
        for (const auto& value : *node.CustomInspectorStringValues)
            if (value->FieldName == "TrackData")
                value->Value = trackData();
            else if (value->FieldName != "Sections" || oneIn(4))
                value->Value = any<std::string>({"", "a", "b", "a,b", ",", "a,,a", "../x", "{0}", "\xff"});
        return node;
    }

    template <class Track, class Key, class Value>
    std::shared_ptr<Track> track(AnimatedPropertyType type, Value value)
    {
        auto made = std::make_shared<Track>();
        made->PropertyType = oneIn(20) ? AnimatedPropertyType::Scale : type;
        made->TargetObjectID = _chance.Int(-1, 8);
        for (int count = _chance.Int(0, 5); count > 0; --count)
        {
            auto key = std::make_shared<Key>();
            key->Frame = any<int>({0, 0, 1, 2, 3, 30, -1, INT_MAX, INT_MIN});
            key->Value = value();
            made->Keyframes.push_back(std::move(key));
        }
        return made;
    }

    /// Returns tracks for anything that things can do or have, mostly for the things in this level.
    std::string trackData()
    {
        AnimatedTracks tracks;
        for (int count = _chance.Int(0, 6); count > 0; --count)
        {
            const Placeable& thing = *_library.Find(any(_names));
            const CustomInspectorValues values = thing.Values();
            const auto vector = [&] { return Vector3(number(1e5f), number(1e5f), number(1e5f)); };
            const auto text = [&]
            {
                std::vector<std::string> texts{"", "x", "JumpUp", "Idle", "a|0"};
                for (const Component* component : ObjectPlacedInLevel::ComponentsWithValues(*thing.Template))
                    for (const MethodInfo& method : component->Type().Methods)
                        texts.emplace_back(method.Name);
                return any(texts);
            };
            const auto name = [&](auto made)
            {
                if (!values.empty())
                    made->ClassName = any(values)->ClassName, made->FieldName = any(values)->FieldName;
                return made;
            };
            const auto type = static_cast<AnimatedPropertyType>(_chance.Int(1, 14));
            if (type <= AnimatedPropertyType::Scale)
                tracks.push_back(track<AnimatedVector3Track, AnimatedVector3Keyframe>(type, vector));
            else if (type == AnimatedPropertyType::ChildRotation)
                tracks.push_back(track<AnimatedVector3ChildTrack, AnimatedVector3Keyframe>(type, vector));
            else if (type == AnimatedPropertyType::FloatValue)
                tracks.push_back(
                    name(track<AnimatedFloatTrack, AnimatedFloatKeyframe>(type, [&] { return number(3e38f); })));
            else if (type == AnimatedPropertyType::BoolValue)
                tracks.push_back(name(track<AnimatedBoolTrack, AnimatedBoolKeyframe>(type, [&] { return oneIn(2); })));
            else if (type != AnimatedPropertyType::Folder)
                tracks.push_back(track<AnimatedStringTrack, AnimatedStringKeyframe>(type, text));
        }
        std::string all = WriteTrackData(tracks);
        if (oneIn(5))
            all[below(all.size())] = static_cast<char>(_chance.Int(0, 256));
        return all;
    }

    Random _chance;
    const RecipeLibrary _library;
    const std::vector<std::string> _names = _library.Names();
};
} // namespace

// Tests the same few levels in every run. With TARNWICK_FUZZ_SECONDS it tests new ones for that long. A level that
// crashes or hangs remains in the file named at the start, and TARNWICK_FUZZ_LEVEL=FILE tests only that one.
TEST(LevelFuzz, ABadLevelCostsAMessageAndNoMore)
{
    const char *seconds = std::getenv("TARNWICK_FUZZ_SECONDS"), *single = std::getenv("TARNWICK_FUZZ_LEVEL");
    const std::time_t began = std::time(nullptr);
    int tried = 0, stood = 0;
    const std::string file =
        std::filesystem::temp_directory_path() / ("tarnwick-level-" + std::to_string(getpid()) + ".json");
    if (seconds)
        std::printf("The level being tried is %s\n", file.c_str()), std::fflush(stdout);
    do
    {
        LevelStage game;
        LevelMangler mangler(seconds ? static_cast<uint64_t>(began + tried) : 1);
        for (int count = single ? 1 : seconds ? 200 : 40; count > 0; --count, ++tried)
        {
            const std::string text = single ? Files::ReadText(single) : mangler.Next();
            Files::WriteText(file, text);
            alarm(60);
            if (const auto level = LevelEditorLevelData::FromJson(text))
            {
                game.Stand(level);
                game.Frames(4);
                for (const char* zone : {"a", "b"})
                {
                    auto activation = TriggerActivatedEvent::Create();
                    activation->TriggerZoneID = zone;
                    for (LevelEditorBaseTrigger* trigger : game.World.All<LevelEditorBaseTrigger>())
                        game.Guard("LevelFuzz", "activation", [&] { trigger->OnEvent(*activation); });
                    game.Frames(2);
                }
                ++stood;
            }
            alarm(0);
            // Any other error would end the player's game with the error window.
            for (const std::string& error : std::exchange(game.Errors, {}))
                EXPECT_TRUE(error.starts_with("PlaceObjectInLevelRoot, Can't find asset: ")) << error << "\n" << text;
        }
    } while (seconds && std::time(nullptr) < began + std::atoi(seconds));
    Files::Delete(file);
    std::printf("%d levels tried, %d stood\n", tried, stood);
    EXPECT_GT(stood, tried / 3) << "hardly any came past the reader";
}

} // namespace tarnwick

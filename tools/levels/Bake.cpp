#include "tools/levels/Bake.h"
#include "ai/LevelEnemySpawner.h"
#include "core/util/StringUtils.h"
#include "engine/base/Text.h"
#include "level/objects/PlacedIdentity.h"
#include "robot/character/Character.h"
#include "tools/levels/SharedPlanes.h"

namespace tarnwick
{

namespace
{
/// One object of the level. An enemy with several difficulties becomes one object for each.
struct BakedObject
{
    const LaidOutThing* Laid;
    int Index;
    std::optional<int> Difficulty;
    CustomInspectorValues Values;
    /// The id of a zone or a section.
    std::string Id;

    template <class V>
    V* Value(std::string_view field) const
    {
        for (const auto& value : Values)
            if (value->FieldName == field)
                return dynamic_cast<V*>(value.get());
        return nullptr;
    }
    template <class V, class T>
    bool Set(std::string_view field, const T& content)
    {
        V* value = Value<V>(field);
        if (value)
            value->Value = content;
        return value;
    }
};

/// Returns the same id in every bake, so that saved runs find their sections again.
std::string idOf(const std::string& text)
{
    std::string id;
    uint64_t hash = 14695981039346656037u;
    for (int digit = 0; digit < 32; ++digit)
    {
        for (const char letter : text)
            hash = (hash ^ static_cast<uint8_t>(letter)) * 1099511628211u;
        id += digit == 8 || digit == 12 || digit == 16 || digit == 20 ? "-" : "";
        id += "0123456789abcdef"[hash >> 40 & 15];
    }
    return id;
}

std::string numbersOf(const std::vector<int>& difficulties)
{
    std::vector<std::string> numbers;
    for (int difficulty : difficulties)
        numbers.push_back(ToText(difficulty));
    return Join(numbers, ",");
}

/// Rounds away the error of sums that should give round numbers.
float tidy(float number, double steps) { return static_cast<float>(std::round(number * steps) / steps) + 0.0f; }

class Baker
{
public:
    Baker(Layout& layout, const std::string& name) : _layout(layout), _name(name) {}

    LevelEditorLevelData Bake()
    {
        for (const LaidOutThing& laid : _layout.Things)
        {
            if (laid.Difficulties.empty() || !isEnemy(laid))
                add(laid, std::nullopt);
            else
                for (int difficulty : laid.Difficulties)
                    add(laid, difficulty);
        }
        LevelEditorLevelObject& root = _layout.Level.RootLevelObject.emplace();
        root.Name = "LevelRoot";
        root.Transform = {{0, 0, 0}, {0, 0, 0, 1}, {1, 1, 1}};
        for (BakedObject& object : _objects)
        {
            applySettings(object);
            joinSections(object);
            count(object);
        }
        for (BakedObject& object : _objects)
        {
            if (object.Laid->Thing->Entry->IsAnimation())
                animate(object);
            root.Children.push_back(nodeOf(object));
        }
        complainOfIdleSettings();
        RefuseSharedPlanes(seen());
        return _layout.Level;
    }

private:
    static bool isEnemy(const LaidOutThing& laid) { return laid.Thing->Template->Find<LevelEnemySpawner>(); }

    void add(const LaidOutThing& laid, std::optional<int> difficulty)
    {
        if (_objects.size() == LevelEditorLevelData::MostObjects)
            laid.Line->Fail("that is more than a level can hold");
        const LevelObjectEntry& entry = *laid.Thing->Entry;
        if (entry.CanOnlyPlaceOne() && !_single.insert(laid.Thing).second)
            laid.Line->Fail("a level has only one " + entry.DisplayName);
        BakedObject& object = _objects.emplace_back(
            BakedObject{&laid, static_cast<int>(_objects.size()) + 1, difficulty, laid.Thing->Values()});

        if (object.Set<CustomInspectorIntValue>("DifficultyGroupIndex", difficulty.value_or(0)))
            object.Set<CustomInspectorBoolValue>("SharedAcrossDifficulties", !difficulty);
        else if (!laid.Difficulties.empty() &&
                 !object.Set<CustomInspectorStringValue>("Difficulties", numbersOf(laid.Difficulties)) &&
                 laid.Sections.empty())
            laid.Line->Fail("only enemies and sections can depend on the difficulty; place " + entry.DisplayName +
                            " in a section");

        const std::string called = laid.Name.empty() ? entry.DisplayName : laid.Name;
        const int number = ++_timesCalled[called];
        const std::string id = idOf(_name + "/" + called + "/" + ToText(number));
        const std::string shown = number == 1 ? called : called + " " + ToText(number);
        if (std::ranges::any_of(PlacedIdentity::FieldsForIDs, [&](std::string_view field)
                                { return object.Set<CustomInspectorStringValue>(field, id); }))
        {
            object.Id = id;
            object.Set<CustomInspectorStringValue>(entry.IsSection() ? "SectionName" : "DisplayName", shown);
        }
        else if (entry.IsAnimation())
            object.Set<CustomInspectorStringValue>("AnimationName", shown);
    }

    /// Returns the objects with this name. If there are several, only those that share the most copies with `where`.
    std::vector<const BakedObject*> called(std::string name, const RecipeSetting& where) const
    {
        if (name.starts_with('@'))
            name.erase(0, 1);
        std::vector<const BakedObject*> nearest;
        std::vector<std::string> known;
        ptrdiff_t most = 0;
        for (const BakedObject& object : _objects)
        {
            if (object.Laid->Name != name)
            {
                if (!object.Laid->Name.empty())
                    known.push_back(object.Laid->Name);
                continue;
            }
            const ptrdiff_t shared =
                std::ranges::mismatch(where.Copies, object.Laid->Copies).in1 - where.Copies.begin();
            if (shared > most)
                nearest.clear(), most = shared;
            if (shared == most)
                nearest.push_back(&object);
        }
        if (nearest.empty())
            where.Line->Fail("nothing has the name '" + name + "'" + Suggestion(name, known));
        return nearest;
    }

    std::string idsOf(const RecipeSetting& setting, bool sectionsOnly) const
    {
        std::vector<std::string> ids;
        for (const std::string& name : Split(setting.Value, ','))
            for (const BakedObject* object : called(name, setting))
            {
                if (sectionsOnly ? !object->Laid->Thing->Entry->IsSection() : object->Id.empty())
                    setting.Line->Fail(
                        "'" + name + (sectionsOnly ? "' is not a section" : "' is not a zone, section or move group"));
                ids.push_back(object->Id);
            }
        return Join(ids, ",");
    }

    int wholeNumber(const CustomInspectorValue& value, const RecipeSetting& setting) const
    {
        if (setting.Value.starts_with('@'))
        {
            const std::vector<const BakedObject*> objects = called(setting.Value, setting);
            if (objects.size() > 1)
                setting.Line->Fail("several things have the name '" + setting.Value + "'");
            return objects[0]->Index;
        }
        if (const std::optional<int> number = ToInt(setting.Value))
            return *number;
        std::vector<std::string> captions;
        for (const DropdownOptionData& option : OptionsOf(value))
        {
            if (EqualIgnoringCase(Replace(option.Text, " ", ""), Replace(setting.Value, " ", "")))
                return option.IntValue.value_or(static_cast<int>(captions.size()));
            captions.push_back(option.Text);
        }
        setting.Line->Fail(setting.Field + " must be " +
                           (captions.empty() ? "a whole number" : "one of " + Join(captions, ", ")) + ", not '" +
                           setting.Value + "'");
    }

    void apply(CustomInspectorValue& value, const RecipeSetting& setting) const
    {
        const std::string& text = setting.Value;
        const auto fail = [&](const std::string& wanted)
        { setting.Line->Fail(setting.Field + " must be " + wanted + ", not '" + text + "'"); };
        const auto bounded = [&](auto& number)
        {
            if (number.HasMinValue() && number.Value < number.GetMinValue())
                fail("at least " + ToText(number.GetMinValue()));
            if (number.HasMaxValue() && number.Value > number.GetMaxValue())
                fail("at most " + ToText(number.GetMaxValue()));
        };
        if (auto* number = dynamic_cast<CustomInspectorFloatValue*>(&value))
        {
            number->Value = ToFloat(text).value_or(NAN);
            if (!std::isfinite(number->Value))
                fail("a number");
            bounded(*number);
        }
        else if (auto* whole = dynamic_cast<CustomInspectorIntValue*>(&value))
        {
            whole->Value = wholeNumber(value, setting);
            bounded(*whole);
        }
        else if (auto* flag = dynamic_cast<CustomInspectorBoolValue*>(&value))
        {
            flag->Value = text == "yes" || text == "true" || text == "1";
            if (!flag->Value && text != "no" && text != "false" && text != "0")
                fail("yes or no");
        }
        else if (auto* colour = dynamic_cast<CustomInspectorColorValue*>(&value))
        {
            if (!Colour::FromHex(text, colour->Value))
                fail("a colour such as #3FE4FF");
        }
        else
            dynamic_cast<CustomInspectorStringValue&>(value).Value =
                text.starts_with('@') ? idsOf(setting, false) : text;
    }

    /// The two lists of zones that a thing has: `on` means the first, `off` the second.
    static std::map<const CustomInspectorValue*, const char*> zoneListsOf(const BakedObject& object)
    {
        std::map<const CustomInspectorValue*, const char*> lists;
        for (const auto& value : object.Values)
            if (const auto* text = dynamic_cast<const CustomInspectorStringValue*>(value.get());
                text && text->HasStringToggleList() && text->ClassName != "SectionMember" && lists.size() < 2)
                lists.emplace(text, lists.empty() ? "on" : "off");
        return lists;
    }

    void applySettings(BakedObject& object) const
    {
        const std::map<const CustomInspectorValue*, const char*> zoneLists = zoneListsOf(object);
        for (const auto& value : object.Values)
        {
            const auto zoneList = zoneLists.find(value.get());
            // Only the innermost setting must make sense for this thing, since its skins can differ from its
            // neighbours'.
            const RecipeSetting* innermost = nullptr;
            for (const auto& setting : object.Laid->Settings)
                if (setting->Field == value->FieldName || setting->Field == value->ClassName + "." + value->FieldName ||
                    (zoneList != zoneLists.end() && setting->Field == zoneList->second))
                    innermost = setting.get(), setting->HasFitted = true;
            if (innermost)
                apply(*value, *innermost);
        }
    }

    void animate(BakedObject& object) const
    {
        TrackMaker tracks;
        for (const RecipeKey& key : object.Laid->Keys)
            guarded(*key.Line,
                    [&]
                    {
                        tracks.LastUntil(key.Time);
                        for (const std::string& name :
                             key.Who.empty() ? std::vector<std::string>() : Split(key.Who, ','))
                        {
                            std::set<std::optional<int>> moved; // difficulties
                            for (const BakedObject* thing : called(name, {"", name, key.Line, object.Laid->Copies}))
                            {
                                if (key.Place && !moved.insert(thing->Difficulty).second)
                                    key.Line->Fail("several things have the name '" + name +
                                                   "', and 'at' would move them all to one place");
                                const LaidOutThing& laid = *thing->Laid;
                                tracks.Add(key, {thing->Index, laid.Thing, &thing->Values, laid.Position,
                                                 laid.Thing->Foot(), laid.Rotation, laid.Scale});
                            }
                        }
                    });
        guarded(*object.Laid->Line,
                [&] { object.Set<CustomInspectorStringValue>("TrackData", WriteTrackData(tracks.Finish())); });
        // Otherwise it would never start.
        if (object.Value<CustomInspectorStringValue>("PlayTriggers")->Value.value_or("").empty())
            object.Set<CustomInspectorBoolValue>("AutoPlay", true);
    }

    template <class F>
    static void guarded(const RecipeLine& line, F work)
    {
        try
        {
            work();
        }
        catch (const std::invalid_argument& error)
        {
            line.Fail(error.what());
        }
    }

    void joinSections(BakedObject& object) const
    {
        std::vector<std::string> ids;
        for (const RecipeSetting& sections : object.Laid->Sections)
            ids.push_back(idsOf(sections, true));
        if (!ids.empty())
            object.Set<CustomInspectorStringValue>("Sections", Join(ids, ","));
    }

    void count(const BakedObject& object)
    {
        const LevelEnemySpawner* spawner = object.Laid->Thing->Template->Find<LevelEnemySpawner>();
        const Character* enemy =
            spawner && spawner->EnemyTemplate ? spawner->EnemyTemplate->Find<Character>() : nullptr;
        if (!enemy)
            return;
        const bool hasArmor = object.Value<CustomInspectorBoolValue>("ApplyArmor")->Value;
        const auto rider = static_cast<EnemyType>(object.Value<CustomInspectorIntValue>("RiderType")->Value);
        auto& difficulties = _layout.Level.DifficultyConfigurations;
        for (size_t i = 0; i < difficulties.size(); ++i)
            if (!object.Difficulty || static_cast<size_t>(*object.Difficulty) == i)
            {
                difficulties[i].AddEnemyToCount(enemy->CharacterType, hasArmor);
                if (rider != EnemyType::None)
                    difficulties[i].AddEnemyToCount(rider, hasArmor);
            }
    }

    /// The caption of the selected line of a drop-down list.
    static std::string captionOf(const CustomInspectorValue& value)
    {
        int line = 0;
        for (const DropdownOptionData& option : OptionsOf(value))
            if (ToText(option.IntValue.value_or(line++)) == TextOf(value))
                return option.Text;
        return "";
    }

    /// All blocks and props.
    std::vector<Seen> seen() const
    {
        static const std::set<std::string, std::less<>> kinds{"Block", "PlatedBlock", "Tile", "FloorTile",
                                                              "FramedTile"};
        std::vector<Seen> things;
        for (const BakedObject& object : _objects)
        {
            Seen thing{object.Laid};
            const std::string& kind = object.Laid->Thing->Entry->DisplayName;
            if (kinds.contains(kind))
            {
                std::string skin, colour;
                for (const auto& value : object.Values)
                    if (value->FieldName == "Skin")
                        skin = captionOf(*value);
                    else if (value->FieldName == "Color")
                        colour = TextOf(*value);
                const bool isPlain = skin == "Colour" || skin == "Glow" || skin == "Glass";
                thing.Look = skin == "Glass" ? "" : kind + skin + (isPlain ? colour : "");
                thing.HasPattern = !isPlain;
            }
            else if (const Facets& surface = object.Laid->Thing->Surface(); !surface.empty())
                thing.Surface = &surface;
            else
                continue;
            const auto* sections = object.Value<CustomInspectorStringValue>("Sections");
            thing.Sections = Split(sections ? sections->Value.value_or("") : "", ',');
            std::erase(thing.Sections, "");
            things.push_back(std::move(thing));
        }
        return things;
    }

    static LevelEditorLevelObject nodeOf(const BakedObject& object)
    {
        const LaidOutThing& laid = *object.Laid;
        // Enemies face the direction that the player comes from, unless they can be rotated. The editor does the same.
        const auto* isTurned = object.Value<CustomInspectorBoolValue>("AllowCustomRotation");
        const Quaternion turn = isEnemy(laid) && isTurned && !isTurned->Value ? Quaternion() : laid.Rotation;
        const Vector3 at = laid.Position - turn * Scale(laid.Thing->Foot(), laid.Scale);
        LevelEditorLevelObject node{.Name = laid.Name.empty() ? laid.Thing->Template->Name : laid.Name,
                                    .UniqueIndex = object.Index,
                                    .LevelObjectEntry = laid.Thing->Entry};
        node.Transform = {{tidy(at.X, 1e3), tidy(at.Y, 1e3), tidy(at.Z, 1e3)},
                          {tidy(turn.X, 1e6), tidy(turn.Y, 1e6), tidy(turn.Z, 1e6), tidy(turn.W, 1e6)},
                          {laid.Scale.X, laid.Scale.Y, laid.Scale.Z}};
        for (const auto& numbers : {node.Transform.Position, node.Transform.Scale})
            for (float number : numbers)
                if (!(std::abs(number) <= LevelEditorTransform::Farthest))
                    laid.Line->Fail("it is too far out or too large");
        node.SetValues(object.Values);
        return node;
    }

    void complainOfIdleSettings() const
    {
        // A line is unfolded many times. Its value only has to fit once.
        std::set<std::pair<const RecipeLine*, std::string>> fitted;
        for (const auto& setting : _layout.Settings)
            if (setting->HasFitted)
                fitted.emplace(setting->Line, setting->Field);
        for (const BakedObject& object : _objects)
            for (const auto& setting : object.Laid->Settings)
                if (!fitted.contains({setting->Line, setting->Field}))
                {
                    if (setting->Field == "on" || setting->Field == "off")
                        setting->Line->Fail("nothing here reacts to zones" +
                                            std::string(setting->Field == "off" ? " that stop it" : ""));
                    std::vector<std::string> fields;
                    for (const auto& value : object.Values)
                        fields.push_back(value->FieldName);
                    const std::string guess = Suggestion(setting->Field, fields);
                    setting->Line->Fail("nothing here has a field '" + setting->Field + "'" +
                                        (guess.empty()
                                             ? "; " + object.Laid->Thing->Template->Name + " has " + Join(fields, ", ")
                                             : guess));
                }
    }

    Layout& _layout;
    const std::string& _name;
    std::vector<BakedObject> _objects;
    std::map<std::string, int> _timesCalled;
    std::set<const Placeable*> _single;
};
} // namespace

LevelEditorLevelData BakeLevel(std::string_view recipe, const std::string& name, const RecipeLibrary& library)
{
    Layout layout = LayOut(recipe, "levels/" + name + ".level", library);
    if (layout.Level.Title.empty())
        layout.Level.Title = StringUtils::AddSpacesToCamelCasedString(name.substr(name.rfind('/') + 1));
    return Baker(layout, name).Bake();
}

} // namespace tarnwick

#include "tools/levels/Layout.h"
#include "editor/LevelEditorToolRestriction.h"
#include "engine/base/Text.h"
#include "level/blocks/WedgeConstructors.h"

namespace tarnwick
{

namespace
{
/// The words of a line that take arguments.
const std::vector<std::string> clauseWords{"at",   "from", "to",   "turn", "face", "size", "scale",  "repeat",
                                           "step", "spin", "ring", "over", "grid", "with", "mirror", "if",
                                           "as",   "in",   "for",  "on",   "off",  "after"};
const std::vector<std::string> instructions{"let",         "define", "use",      "difficulties", "title",
                                            "description", "author", "dialogue", "arena",        "type"};

/// Position and rotation of a group. Things are assumed to be symmetrical, so mirroring one only changes its rotation.
struct Pose
{
    Vector3 Position;
    Quaternion Rotation;
    float Scale = 1;
    /// Its x axis is reversed.
    bool IsMirrored = false;

    Pose operator*(const Pose& inner) const
    {
        const float x = IsMirrored ? -1 : 1;
        const Quaternion& turn = inner.Rotation;
        return {Position + Rotation * (Vector3(inner.Position.X * x, inner.Position.Y, inner.Position.Z) * Scale),
                (Rotation * Quaternion(turn.X, turn.Y * x, turn.Z * x, turn.W)).Unit(), Scale * inner.Scale,
                IsMirrored != inner.IsMirrored};
    }
    static Pose Turned(double degrees) { return {{}, Quaternion::FromEuler({0, static_cast<float>(degrees), 0})}; }
};

/// Words of a line with their arguments.
struct Clauses : std::map<std::string, std::vector<std::string>>
{
    const std::vector<std::string>* Of(const std::string& word) const
    {
        const auto found = find(word);
        return found == end() ? nullptr : &found->second;
    }
};

/// A parsed line.
struct Statement
{
    const RecipeLine* Line = nullptr;
    std::string Thing;
    /// Poses and repetitions, from left to right. Each applies to those before it.
    std::vector<Clauses> Steps;
    /// The clauses that apply to the thing itself.
    Clauses Own;
    std::vector<std::pair<std::string, std::string>> Values;
};

/// Everything that a line inherits from the lines it is indented below.
struct Surroundings
{
    Pose Where;
    RecipeNames Names;
    std::vector<std::shared_ptr<RecipeSetting>> Settings;
    std::vector<RecipeSetting> Sections;
    std::vector<int> Difficulties;
    std::vector<int> Copies;
    /// Index of the first thing inside the outermost mirror around it.
    std::optional<size_t> MirrorBegins;
    /// Set by the line's own `from` and `to`, or by a `scale` of three numbers.
    float Length = 0;
    Vector3 Stretch = Vector3::One();
};

/// The thing that `animate` places.
constexpr const char* AnimationThing = "LevelEditorAnimation";

bool isOneOf(const std::string& word, const std::vector<std::string>& words)
{
    return std::ranges::count(words, word) > 0;
}

/// Matches "Field=…", but not "i==2".
std::optional<std::pair<std::string, std::string>> asSetting(const std::string& word)
{
    const size_t sign = word.find_first_of("=\"(<>!");
    if (sign == 0 || sign == word.npos || word[sign] != '=' || word.substr(sign, 2) == "==")
        return std::nullopt;
    return std::pair(word.substr(0, sign), word.substr(sign + 1));
}

/// The clause for the delay of `on` or `off`.
std::string delayOf(const std::string& trigger) { return trigger + " … after"; }

Statement takeApart(const RecipeLine& line)
{
    Statement statement{&line};
    std::vector<std::string>* arguments = nullptr;
    std::string trigger; // the last "on" or "off", which "after" delays
    for (const std::string& word : line.Words)
    {
        if (auto setting = asSetting(word))
        {
            statement.Values.push_back(std::move(*setting));
            arguments = nullptr;
        }
        else if (isOneOf(word, clauseWords))
        {
            Clauses* step = statement.Steps.empty() ? nullptr : &statement.Steps.back();
            const auto after = [&](std::initializer_list<const char*> words)
            { return step && std::ranges::any_of(words, [&](const char* first) { return step->Of(first); }); };
            const bool repeats = isOneOf(word, {"repeat", "ring", "grid", "mirror"});
            if (isOneOf(word, {"size", "if", "as", "in", "for", "on", "off", "after"}))
                step = &statement.Own;
            else if (isOneOf(word, {"step", "spin", "over", "with"}))
            {
                if (!(word == "step"   ? after({"repeat", "grid"})
                      : word == "spin" ? after({"repeat"})
                      : word == "over" ? after({"ring"})
                                       : after({"repeat", "ring", "grid"})))
                    line.Fail("'" + word + "' must come after " +
                              (word == "step"   ? "'repeat' or 'grid'"
                               : word == "spin" ? "'repeat'"
                               : word == "over" ? "'ring'"
                                                : "'repeat', 'ring' or 'grid'"));
            }
            else if (repeats || !step || after({"repeat", "ring", "grid", "mirror"}))
                step = &statement.Steps.emplace_back();
            if (isOneOf(word, {"on", "off"}))
                trigger = word;
            else if (word == "after" && trigger.empty())
                line.Fail("'after' must come after 'on' or 'off'");
            const std::string clause = word == "after" ? delayOf(trigger) : word;
            if (step->Of(clause))
                line.Fail("'" + word + "' is given twice");
            arguments = &(*step)[clause];
        }
        else if (arguments)
            arguments->push_back(word);
        else if (&word == &line.Words.front())
            statement.Thing = word == "animate" ? AnimationThing : word;
        else
            line.Fail("unknown word '" + word + "'" + Suggestion(word, clauseWords));
    }
    if (statement.Thing.empty() && line.Below.empty())
        line.Fail("the line names nothing to place, and no indented lines follow it");
    return statement;
}

class Unfolder
{
public:
    Unfolder(Layout& layout, const RecipeLibrary& library) : _layout(layout), _library(library) {}

    void Read(std::string_view text, const std::string& file, Surroundings& around)
    {
        const std::vector<RecipeLine>& lines = _layout.Files.emplace_back(ReadRecipeLines(text, file));
        for (const RecipeLine& line : lines)
            if (line.Words[0] == "difficulties") // first, so that they can be anywhere
                guarded(line, [&] { difficulties(line); });
        run(lines, around);
    }

private:
    struct Group
    {
        const RecipeLine* Line;
        /// The names known where it was defined.
        RecipeNames Names;
    };

    template <class F>
    void guarded(const RecipeLine& line, F work)
    {
        if (++_depth > 100)
            line.Fail("it contains itself");
        try
        {
            work();
        }
        catch (const std::invalid_argument& error)
        {
            line.Fail(error.what());
        }
        --_depth;
    }

    void run(const std::vector<RecipeLine>& lines, Surroundings& around)
    {
        for (const RecipeLine& line : lines)
            guarded(line,
                    [&]
                    {
                        if (isOneOf(line.Words[0], instructions))
                            return instruct(line, around);
                        const Statement statement = takeApart(line);
                        Surroundings own = around;
                        own.Length = 0, own.Stretch = Vector3::One();
                        unfold(statement, statement.Steps.size(), own);
                    });
    }

    void difficulties(const RecipeLine& line)
    {
        auto& all = _layout.Level.DifficultyConfigurations;
        if (!all.empty() || line.Words.size() < 2)
            line.Fail("a single line must name all difficulties, such as: difficulties Bronze Silver");
        for (const std::string& word : std::span(line.Words).subspan(1))
            if (!EnumValue(word, all.emplace_back().DifficultyTier))
                line.Fail("'" + word + "' is not a tier");
    }

    void instruct(const RecipeLine& line, Surroundings& around)
    {
        const std::vector<std::string>& words = line.Words;
        const std::string& what = words[0];
        LevelEditorLevelData& level = _layout.Level;
        if (what == "define")
        {
            if (words.size() < 2 || line.Below.empty())
                line.Fail("a group needs a name and indented lines below it");
            if (_library.Find(words[1]) || isOneOf(words[1], clauseWords))
                line.Fail("there is already a '" + words[1] + "'");
            _groups[words[1]] = {&line, around.Names};
            return;
        }
        if (!line.Below.empty())
            line.Below[0].Fail("nothing can be indented below '" + what + "'");
        if (what == "difficulties")
            return;
        if (what == "let")
        {
            const auto setting = asSetting(Join(std::span(words).subspan(1), ""));
            if (!setting || isOneOf(setting->first, clauseWords))
                line.Fail("expected: let name = value");
            around.Names[setting->first] = Resolve(setting->second, around.Names, _chance);
            return;
        }
        if (words.size() != 2)
            line.Fail("'" + what + "' takes one word, or a text in quotes");
        const std::string value = Resolve(words[1], {}, _chance);
        const std::map<std::string, std::string*> texts{{"title", &level.Title},
                                                        {"description", &level.Description},
                                                        {"author", &level.AuthorName},
                                                        {"dialogue", &level.DialogueTag}};
        if (texts.contains(what))
            *texts.at(what) = value;
        else if (what == "use")
        {
            const std::optional<std::string> parts = App::Current().Resources.Text(value, ".parts");
            if (!parts)
                line.Fail("there is no " + value + ".parts");
            Read(*parts, value + ".parts", around);
        }
        else if (what == "arena" && value == "hidden")
            level.ArenaIsHidden = true;
        else if (what == "type" && EnumValue(value, level.LevelType))
            level.ArenaIsHidden |= level.LevelType == LevelType::LastBotStanding;
        else
            line.Fail("unknown instruction '" + what + " " + value + "'");
    }

    std::vector<float> numbers(const Clauses& step, const std::string& word, const Surroundings& around,
                               std::initializer_list<size_t> counts)
    {
        std::vector<float> all;
        for (const std::string& argument : step.at(word))
            try
            {
                all.push_back(static_cast<float>(Calculate(argument, around.Names, _chance)));
            }
            catch (const std::invalid_argument& error)
            {
                const std::string told = error.what();
                throw std::invalid_argument(told + (told.ends_with('?') ? "" : Suggestion(argument, clauseWords)));
            }
        if (std::ranges::count(counts, all.size()) == 0)
            throw std::invalid_argument("'" + word + "' takes " + std::to_string(*counts.begin()) +
                                        (counts.size() > 1 ? " or " + std::to_string(counts.begin()[1]) : "") +
                                        " numbers, not " + std::to_string(all.size()));
        return all;
    }
    float number(const Clauses& step, const std::string& word, const Surroundings& around, float otherwise)
    {
        return step.Of(word) ? numbers(step, word, around, {1})[0] : otherwise;
    }
    /// Two numbers are a point on the ground.
    Vector3 point(const Clauses& step, const std::string& word, const Surroundings& around)
    {
        if (!step.Of(word))
            return {};
        const std::vector<float> all = numbers(step, word, around, {2, 3});
        return {all[0], all.size() == 3 ? all[1] : 0, all.back()};
    }
    static int amount(float number)
    {
        if (number < 0 || number > LevelEditorLevelData::MostObjects || number != std::floor(number))
            throw std::invalid_argument("a thing cannot be repeated " + ToText(number) + " times");
        return static_cast<int>(number);
    }

    void move(const Clauses& step, Surroundings& around)
    {
        Pose pose{point(step, "at", around)};
        if (step.Of("from") || step.Of("to"))
        {
            if (!step.Of("from") || !step.Of("to"))
                throw std::invalid_argument("'from' and 'to' can only be used together");
            const Vector3 from = point(step, "from", around), to = point(step, "to", around);
            pose = {pose.Position + (from + to) / 2, Quaternion::Look(to - from)};
            around.Length = Distance(from, to);
        }
        if (step.Of("face"))
        {
            const Vector3 way = point(step, "face", around) - pose.Position;
            pose.Rotation = Quaternion::Look({way.X, step.at("face").size() == 3 ? way.Y : 0, way.Z});
        }
        if (step.Of("turn"))
        {
            const std::vector<float> by = numbers(step, "turn", around, {1, 3});
            pose.Rotation = pose.Rotation *
                            Quaternion::FromEuler(by.size() == 1 ? Vector3(0, by[0], 0) : Vector3(by[0], by[1], by[2]));
        }
        if (step.Of("scale"))
        {
            const std::vector<float> by = numbers(step, "scale", around, {1, 3});
            if (by.size() == 1)
                pose.Scale = by[0];
            else
                around.Stretch = {by[0], by[1], by[2]};
        }
        around.Where = around.Where * pose;
    }

    /// Carries out the first `steps` of the line, which are still to do. The last of them is the outermost.
    void unfold(const Statement& statement, size_t steps, Surroundings around)
    {
        if (++_work > 50 * LevelEditorLevelData::MostObjects)
            statement.Line->Fail("that is more than a level can hold");
        if (steps == 0)
            return place(statement, around);
        const Clauses& step = statement.Steps[steps - 1];
        const auto copy = [&](const Pose& pose, const RecipeNames& counters)
        {
            Surroundings inner = around;
            inner.Where = around.Where * pose;
            inner.Copies.push_back(++_lastCopy);
            for (const auto& [name, value] : counters)
                inner.Names[name] = value;
            unfold(statement, steps - 1, std::move(inner));
        };
        const auto counter = [&](size_t which, int value)
        {
            const auto* names = step.Of("with");
            return RecipeNames::value_type(names && which < names->size() ? (*names)[which]
                                           : which                        ? "j"
                                                                          : "i",
                                           ToText(value));
        };
        if (step.Of("repeat"))
        {
            const int count = amount(number(step, "repeat", around, 0));
            const Vector3 stride = point(step, "step", around);
            const float spin = number(step, "spin", around, 0);
            for (int i = 0; i < count; ++i)
                copy({stride * static_cast<float>(i), Pose::Turned(spin * static_cast<float>(i)).Rotation},
                     {counter(0, i)});
        }
        else if (step.Of("ring"))
        {
            const int count = amount(number(step, "ring", around, 0));
            const double arc = number(step, "over", around, 360), gaps = step.Of("over") ? count - 1 : count;
            for (int i = 0; i < count; ++i)
                copy(Pose::Turned(arc * i / std::max(gaps, 1.0)), {counter(0, i)});
        }
        else if (step.Of("grid"))
        {
            const std::vector<float> counts = numbers(step, "grid", around, {2});
            const Vector3 stride = point(step, "step", around);
            for (int j = 0; j < amount(counts[1]); ++j)
                for (int i = 0; i < amount(counts[0]); ++i)
                    copy({{stride.X * (static_cast<float>(i) - (counts[0] - 1) / 2), 0,
                           stride.Z * (static_cast<float>(j) - (counts[1] - 1) / 2)}},
                         {counter(0, i), counter(1, j)});
        }
        else if (const auto* axes = step.Of("mirror"))
        {
            const bool x = isOneOf("x", *axes), z = isOneOf("z", *axes);
            if (axes->empty() || axes->size() != size_t(x) + size_t(z))
                throw std::invalid_argument("expected: mirror x, mirror z, or mirror x z");
            around.MirrorBegins = around.MirrorBegins.value_or(_layout.Things.size());
            for (int sz = 1; sz >= (z ? -1 : 1); sz -= 2)
                for (int sx = 1; sx >= (x ? -1 : 1); sx -= 2)
                {
                    RecipeNames sides;
                    if (x)
                        sides["sx"] = ToText(sx);
                    if (z)
                        sides["sz"] = ToText(sz);
                    copy({.Rotation = sz < 0 ? Quaternion(0, 1, 0, 0) : Quaternion(), .IsMirrored = sx != sz}, sides);
                }
        }
        else
        {
            move(step, around);
            unfold(statement, steps - 1, std::move(around));
        }
    }

    /// For example "Silver..Gold" or "0,2".
    std::vector<int> difficultiesIn(const std::string& choice) const
    {
        std::vector<LevelEditorDifficultyData> all = _layout.Level.DifficultyConfigurations;
        all.resize(std::max<size_t>(all.size(), 1));
        std::vector<int> chosen;
        for (int place = 0; place < std::ssize(all); ++place)
        {
            // Compares this difficulty with an index or a tier. Negative if it is below.
            const auto against = [&](const std::string& end)
            {
                DifficultyTier tier;
                if (const std::optional<int> other = ToInt(end))
                    return place - *other;
                if (!EnumValue(end, tier))
                    throw std::invalid_argument("'" + end + "' is not a tier");
                return static_cast<int>(all[static_cast<size_t>(place)].DifficultyTier) - static_cast<int>(tier);
            };
            bool isChosen = false;
            for (const std::string& range : Split(choice, ','))
            {
                const size_t dots = range.find("..");
                const std::string low = range.substr(0, dots), high = dots == range.npos ? low : range.substr(dots + 2);
                isChosen |= (low.empty() || against(low) >= 0) && (high.empty() || against(high) <= 0);
            }
            if (isChosen)
                chosen.push_back(place);
        }
        if (chosen.empty())
            throw std::invalid_argument("the level has no difficulty for '" + choice + "'");
        return chosen;
    }

    std::string word(const Statement& statement, const char* clause, const Surroundings& around)
    {
        const auto* words = statement.Own.Of(clause);
        if (words && words->size() != 1)
            statement.Line->Fail(std::string("'") + clause + "' takes one word");
        return words ? Resolve(words->front(), around.Names, _chance) : std::string();
    }

    void place(const Statement& statement, Surroundings& around)
    {
        const RecipeLine& line = *statement.Line;
        if (number(statement.Own, "if", around, 1) == 0)
            return;
        if (const std::string choice = word(statement, "for", around); !choice.empty())
        {
            const std::vector<int> outer = std::exchange(around.Difficulties, difficultiesIn(choice));
            if (!outer.empty())
                std::erase_if(around.Difficulties, [&](int place) { return std::ranges::count(outer, place) == 0; });
            if (around.Difficulties.empty())
                return;
        }
        if (const std::string sections = word(statement, "in", around); !sections.empty())
            around.Sections.push_back({"", sections, &line, around.Copies});

        const Placeable* thing = _library.Find(statement.Thing);
        const auto group = _groups.find(statement.Thing);
        if (!thing && group == _groups.end() && !statement.Thing.empty())
        {
            std::vector<std::string> known = _library.Names();
            for (const auto& [name, other] : _groups)
                known.push_back(name);
            for (const auto* words : {&instructions, &clauseWords})
                known.insert(known.end(), words->begin(), words->end());
            line.Fail("there is no '" + statement.Thing + "'" + Suggestion(statement.Thing, known));
        }
        if (!thing && (statement.Own.Of("size") || statement.Own.Of("as") || around.Stretch != Vector3::One()))
            line.Fail("'size', 'as' and a scale with three numbers need an object, not a group");

        // Settings of a thing or a group do not apply to the lines indented below it.
        Surroundings inside = around;
        RecipeNames given;
        if (group != _groups.end())
            given = parametersOf(group->second);
        for (const auto& [field, text] : statement.Values)
        {
            const std::string value = Resolve(text, around.Names, _chance);
            if (given.contains(field))
                given[field] = value;
            else
                inside.Settings.push_back(_layout.Settings.emplace_back(
                    std::make_shared<RecipeSetting>(RecipeSetting{field, value, &line, around.Copies})));
        }
        for (const char* clause : {"on", "off"})
            if (const std::string zones = word(statement, clause, around); !zones.empty())
                inside.Settings.push_back(_layout.Settings.emplace_back(std::make_shared<RecipeSetting>(
                    RecipeSetting{clause, zonesOf(statement, clause, zones, around), &line, around.Copies})));
        if (thing)
            add(statement, *thing, inside, around);
        else if (group != _groups.end())
        {
            for (const char* side : {"sx", "sz"})
                if (around.Names.contains(side))
                    given.try_emplace(side, around.Names.at(side));
            for (const auto& [name, value] : given)
                if (name[0] >= 'A' && name[0] <= 'Z') // named like a field, so it is the default of that field
                    inside.Settings.push_back(_layout.Settings.emplace_back(std::make_shared<RecipeSetting>(
                        RecipeSetting{name, value, group->second.Line, around.Copies})));
            given.merge(RecipeNames(group->second.Names));
            inside.Names = std::move(given);
            inside.Copies.push_back(++_lastCopy);
            run(group->second.Line->Below, inside);
        }
        if (!thing || !thing->Entry->IsAnimation())
            run(line.Below, statement.Thing.empty() ? inside : around);
    }

    /// Returns what `on` or `off` names: any of several zones, or a new zone that fires when all of them have, or some
    /// time after them.
    std::string zonesOf(const Statement& statement, const std::string& trigger, const std::string& names,
                        const Surroundings& around)
    {
        std::string zones = "@" + Replace(Replace(names, "@", ""), ",", ",@");
        const auto derive = [&](const char* kind, std::vector<std::pair<std::string, std::string>> values)
        {
            const Placeable* zone = _library.Find(kind);
            if (!zone)
                throw std::invalid_argument(std::string("there is no ") + kind);
            LaidOutThing laid{zone, statement.Line, around.Where.Position, around.Where.Rotation, Vector3::One()};
            for (auto& [field, value] : values)
                laid.Settings.push_back(_layout.Settings.emplace_back(
                    std::make_shared<RecipeSetting>(RecipeSetting{field, value, statement.Line, around.Copies})));
            laid.Name = Replace(names, ",", " or ") + " " + ToText(++_lastCopy);
            laid.Copies = around.Copies;
            _layout.Things.push_back(laid);
            zones = "@" + laid.Name;
        };
        if (names.find('+') != names.npos)
            derive("And", {{"InputTriggers", Replace(zones, "+", ",@")}});
        if (const std::string delay = delayOf(trigger); statement.Own.Of(delay))
            derive("Delay",
                   {{"StartTriggers", zones}, {"TimeToWait", ToText(numbers(statement.Own, delay, around, {1})[0])}});
        return zones;
    }

    RecipeNames parametersOf(const Group& group)
    {
        RecipeNames parameters;
        for (const std::string& text : std::span(group.Line->Words).subspan(2))
        {
            const auto parameter = asSetting(text);
            if (!parameter || isOneOf(parameter->first, clauseWords))
                group.Line->Fail("'" + text +
                                 "' must have the form name=value, and the name cannot be a keyword of recipes");
            parameters[parameter->first] = Resolve(parameter->second, group.Names, _chance);
        }
        return parameters;
    }

    void add(const Statement& statement, const Placeable& thing, const Surroundings& own, Surroundings& below)
    {
        Vector3 scale = Scale(thing.Template->LocalScale(), own.Stretch), size;
        if (statement.Own.Of("size"))
        {
            const std::vector<float> measures = numbers(statement.Own, "size", own, {1, 3});
            size = measures.size() == 1 ? Vector3::One() * measures[0] : Vector3(measures[0], measures[1], measures[2]);
        }
        if (own.Length > 0)
            size.Z = own.Length;
        const Vector3 natural = thing.Box().Size();
        for (int axis = 0; axis < 3; ++axis)
            if (size[axis] < 0)
                statement.Line->Fail("a size cannot be negative");
            else if (size[axis] > 0 && natural[axis] > 0)
                scale[axis] = size[axis] / natural[axis];

        LaidOutThing laid{
            &thing,       statement.Line, own.Where.Position, own.Where.Rotation,         scale * own.Where.Scale,
            own.Settings, own.Sections,   own.Difficulties,   word(statement, "as", own), own.Copies};
        // Without this setting, a robot looks at the lift of the arena. The first step is its own pose.
        if (!statement.Steps.empty() && (statement.Steps[0].Of("face") || statement.Steps[0].Of("turn")) &&
            thing.Template->Find<LevelEditorToolRestrictionOverride>())
            laid.Settings.insert(laid.Settings.begin(),
                                 _layout.Settings.emplace_back(std::make_shared<RecipeSetting>(
                                     RecipeSetting{"AllowCustomRotation", "yes", statement.Line, own.Copies})));
        // The corner between two slopes has no left and right half. Its mirror image is the next corner, with its sides
        // swapped.
        if (own.Where.IsMirrored && thing.Template->Find<WedgeCornerConstructor>())
        {
            laid.Rotation = laid.Rotation * Pose::Turned(-90).Rotation;
            std::swap(laid.Scale.X, laid.Scale.Z);
        }
        if (thing.Entry->IsAnimation())
            laid.Keys = KeyReader(own.Names, _chance,
                                  {[where = own.Where](const Vector3& place) { return (where * Pose{place}).Position; },
                                   own.Where.IsMirrored})
                            .Read(statement.Line->Below);
        if (thing.Entry->IsSection())
        {
            if (laid.Name.empty())
                laid.Name = "Section" + ToText(++_lastCopy);
            below.Sections.push_back({"", laid.Name, statement.Line, own.Copies});
        }
        // A thing exactly on the mirror plane is its own mirror image, and is placed only once.
        std::vector<LaidOutThing>& all = _layout.Things;
        for (size_t i = own.MirrorBegins.value_or(all.size()); i < all.size(); ++i)
            if (all[i].Line == laid.Line && Distance(all[i].Position, laid.Position) < 0.001f &&
                all[i].Scale == laid.Scale && all[i].Difficulties == laid.Difficulties &&
                std::abs(Dot(all[i].Rotation * Vector3::Forward(), laid.Rotation * Vector3::Forward())) > 0.9999f)
                return;
        if (all.size() == LevelEditorLevelData::MostObjects)
            statement.Line->Fail("that is more than a level can hold");
        all.push_back(std::move(laid));
    }

    Layout& _layout;
    const RecipeLibrary& _library;
    std::map<std::string, Group> _groups;
    Random _chance{1};
    int _lastCopy = 0, _depth = 0;
    size_t _work = 0;
};
} // namespace

Layout LayOut(std::string_view recipe, const std::string& file, const RecipeLibrary& library)
{
    Layout layout;
    Surroundings around;
    Unfolder(layout, library).Read(recipe, file, around);
    if (layout.Level.DifficultyConfigurations.empty())
        layout.Level.DifficultyConfigurations.emplace_back();
    return layout;
}

} // namespace tarnwick

/*
 * Turns the text of a controller into an AnimatorController that refers to states, clips and
 * parameters by index. Read lets parse merge the file over the files it is based on, then collects
 * clip patterns and parameters and reads the layers. Each layer takes two passes: readGroup adds
 * the states, then readTransitions links them, because a transition may name a state that comes
 * later. Drafts and patterns point into the merged tree, which has to live until Read ends.
 * Mistakes in the data throw a DataError, but a missing clip is only logged. Files and patterns
 * add up, so each controller needs its own reader.
 */
#include "engine/animation/ControllerReader.h"
#include "engine/animation/ClipReader.h"
#include "engine/base/Text.h"
#include "engine/world/App.h"

namespace tarnwick
{

namespace
{
/// Nodes only know their line. The number of their file is therefore added in multiples of this value.
constexpr int linesAFile = 1000000;

void moveLines(Node& node, int by)
{
    node.Line += by;
    for (Node& item : node.Items())
        moveLines(item, by);
    for (auto& member : node.Members())
        moveLines(member.second, by);
}

/// Merges one record into another, member by member. Null removes a member.
void layOver(Node& below, const Node& above)
{
    // Only two records are merged, and not under the name "clip"; lists and inline clips are
    // replaced as a whole. An inline clip thus comes from a single file, which readMotion relies
    // on when it removes the mark from its lines.
    for (const auto& [name, value] : above.Members())
    {
        Node* known = below.Find(name);
        if (value.IsNone())
            std::erase_if(below.Members(), [&](const Node::Member& member) { return member.first == name; });
        else if (!known)
            below.Add(name, value);
        else if (known->Is(Node::Kind::Record) && value.Is(Node::Kind::Record) && name != "clip")
            layOver(*known, value);
        else
            *known = value;
    }
}
} // namespace

// --- Files and mistakes ---

const std::string& ControllerReader::fileOf(const Node& node) const
{
    // The reverse of the shift in parse: 2000012 / 1000000 is 2, the index of the third file.
    return _files[static_cast<size_t>(node.Line / linesAFile)];
}

void ControllerReader::fail(const Node& at, const std::string& what) const
{
    throw DataError(fileOf(at), at.Line % linesAFile, what);
}

// Rejects unknown members, so that a misspelt name is reported at its own line instead of being
// ignored.
void ControllerReader::expectMembers(const Node& node, std::initializer_list<std::string_view> known) const
{
    if (!node.Is(Node::Kind::Record))
        fail(node, std::string("expected a record, found ") + node.KindName());
    for (const auto& [name, value] : node.Members())
        if (std::find(known.begin(), known.end(), name) == known.end())
            fail(value, "there is no '" + name + "' here");
}

const std::string& ControllerReader::text(const Node& node) const
{
    if (!node.Is(Node::Kind::Text))
        fail(node, std::string("expected text, found ") + node.KindName());
    return node.Text();
}

float ControllerReader::number(const Node& node) const
{
    if (!node.IsNumber())
        fail(node, std::string("expected a number, found ") + node.KindName());
    return static_cast<float>(node.Real());
}

Node ControllerReader::parse(const std::string& file, const std::string& text)
{
    Node node = ParseJson(text, file);
    // The number of files read so far is the index of this one, so the lines are shifted before
    // the name is added. The name has to be there before the first fail, which looks it up.
    moveLines(node, static_cast<int>(_files.size()) * linesAFile);
    _files.push_back(file);
    if (!node.Is(Node::Kind::Record))
        fail(node, "a controller must be a record");
    const Node* like = node.Find("like");
    if (!like)
        return node;
    std::string path = PathBeside(file, this->text(*like)) + ".animator";
    // A file has at most one base, so the files read so far form a chain. Meeting one of them
    // again would make the recursion endless.
    if (std::find(_files.begin(), _files.end(), path) != _files.end())
        fail(*like, "'" + path + "' is based on itself");
    auto other = _app.Resources.Text(path, "");
    if (!other)
        fail(*like, "there is no '" + path + "'");
    Node base = parse(path, *other);
    // Clips are searched first in the places of this file, then in those of the files that it is based on.
    Node places = Node::MakeList();
    // Collected before layOver, which would replace the base's places with those of this file. The
    // copies keep their shifted lines, so findClip still knows which file a pattern came from.
    for (const Node* from : {node.Find("clips"), base.Find("clips")})
        if (from && from->Is(Node::Kind::List))
            for (const Node& place : from->Items())
                places.Add(place);
        else if (from)
            places.Add(*from);
    // This file wins where both define a member. Its "like" is copied along, which is why Read
    // accepts that name.
    layOver(base, node);
    if (!places.Items().empty())
    {
        std::erase_if(base.Members(), [](const Node::Member& member) { return member.first == "clips"; });
        base.Add("clips", std::move(places));
    }
    return base;
}

// --- States ---

std::shared_ptr<AnimatorController> ControllerReader::Read(const std::string& text)
{
    Node node = parse(_file, text);
    expectMembers(node, {"like", "clips", "parameters", "default", "fade", "to", "states", "layers"});
    // Patterns and parameters have to be complete before the first layer, because readMotion loads
    // clips and looks up parameters as it goes.
    _made = std::make_shared<AnimatorController>();
    if (const Node* clips = node.Find("clips"))
    {
        if (clips->Is(Node::Kind::List))
            for (const Node& place : clips->Items())
                _patterns.push_back(&place);
        else
            _patterns.push_back(clips);
    }
    if (const Node* parameters = node.Find("parameters"))
        for (const auto& [name, value] : parameters->Members())
            _made->Parameters.push_back(
                {name, value.Is(Node::Kind::Bool) ? (value.Bool() ? 1.0f : 0.0f) : number(value)});
    readLayer("Base Layer", node);
    if (const Node* layers = node.Find("layers"))
        for (const auto& [name, layer] : layers->Members())
        {
            expectMembers(layer, {"default", "fade", "to", "states"});
            readLayer(name, layer);
        }
    // Gives each distinct target one slot in the controller, and each clip a table from its own
    // targets to these slots. If one clip moves hip and knee and the next knee and foot, the slots
    // are hip 0, knee 1 and foot 2, and the tables are 0, 1 and 1, 2. This has to wait for the
    // clips of the last layer.
    for (AnimatorController::Clip& clip : _made->Clips)
        for (const ClipTarget& target : clip.Played->Targets())
        {
            auto& all = _made->Targets;
            auto found = std::find(all.begin(), all.end(), target);
            // For a new target this is the current size of the list, which is the index it gets
            // below.
            clip.Places.push_back(static_cast<uint16_t>(found - all.begin()));
            if (found == all.end())
                all.push_back(target);
        }
    return _made;
}

void ControllerReader::readLayer(std::string name, const Node& node)
{
    _drafts.clear();
    AnimatorController::Layer& layer = _made->Layers.emplace_back();
    layer.Name = name;
    // Each draft is allocated on its own, because references and Group pointers to it are kept
    // while the vector grows.
    Draft& root = *_drafts.emplace_back(std::make_unique<Draft>(Draft{&node, nullptr, std::move(name), 0, true}));
    layer.Default = root.State = readGroup(node, root, layer);
    if (layer.States.empty())
        fail(node, "a layer needs \"states\"");
    // Groups are skipped, because each state gathers the transitions of the groups around it.
    for (const auto& draft : _drafts)
        if (!draft->IsGroup)
            readTransitions(*draft, layer);
}

/// Returns the initial state of the group.
int ControllerReader::readGroup(const Node& node, const Draft& group, AnimatorController::Layer& layer)
{
    int first = static_cast<int>(layer.States.size());
    const Node* states = node.Find("states");
    if (!states)
        return first;
    // Drafts from here on lie inside this group, so the default cannot pick a state outside it.
    size_t firstDraft = _drafts.size();
    for (const auto& [name, state] : states->Members())
    {
        // The index is set before the state is added, which works because readMotion adds no
        // states. A group gets its real value when the nested readGroup returns.
        Draft& draft = *_drafts.emplace_back(std::make_unique<Draft>(
            Draft{&state, &group, group.Path + "." + name, static_cast<int>(layer.States.size()), false}));
        if (state.Find("states"))
        {
            expectMembers(state, {"default", "fade", "to", "states"});
            draft.IsGroup = true;
            draft.State = readGroup(state, draft, layer);
            continue;
        }
        AnimatorController::State made;
        made.Name = name;
        made.Path = draft.Path;
        readMotion(name, state, made);
        layer.States.push_back(std::move(made));
    }
    const Node* start = node.Find("default");
    if (!start)
        return first;
    // Nested states count too, and the first match in reading order is taken. "Air" matches "Base
    // Layer.Air", but the dot keeps "MidAir" out. A group yields its own initial state.
    for (size_t i = firstDraft; i < _drafts.size(); ++i)
        if (_drafts[i]->Path.ends_with("." + text(*start)))
            return _drafts[i]->State;
    fail(*start, "there is no state '" + start->Text() + "' here");
}

// Fills in what a state plays and how fast. A plain text is short for a clip name. In a record, a
// blend comes before an inline clip, and that before a clip name; without any of them, the state's
// own name is used.
void ControllerReader::readMotion(const std::string& name, const Node& node, AnimatorController::State& state)
{
    auto play = [&](const Node& at, const std::string& clip, float value)
    {
        if (auto found = findClip(at, clip))
            state.Choices.push_back({addClip(std::move(found)), value});
    };
    if (node.Is(Node::Kind::Text)) // "Kick": "KickRight"
        return play(node, node.Text(), 0);
    expectMembers(node, {"clip", "blend", "clips", "speed", "speedBy", "fade", "to", "then"});
    if (const Node* speed = node.Find("speed"))
        state.Speed = number(*speed);
    if (state.Speed < 0)
        fail(*node.Find("speed"), "a speed cannot be negative");
    if (const Node* by = node.Find("speedBy"))
        state.SpeedBy = parameter(text(*by), *by);
    const Node* clip = node.Find("clip");
    const Node* blend = node.Find("blend");
    if (blend)
    {
        state.BlendBy = parameter(text(*blend), *blend);
        const Node* clips = node.Find("clips");
        if (!clips || !clips->Is(Node::Kind::Record))
            fail(node, "a blend needs \"clips\", each with the value at which only that clip plays");
        for (const auto& [one, value] : clips->Members())
            play(value, one, number(value));
        // Sorted by value, whatever the order in the file: Run at 4 and Walk at 1 give Walk, then
        // Run. Equal values keep their order.
        std::stable_sort(state.Choices.begin(), state.Choices.end(),
                         [](const auto& a, const auto& b) { return a.At < b.At; });
    }
    else if (clip && clip->Is(Node::Kind::Record)) // defined here and used nowhere else
    {
        // ClipReader is given the file's name separately, so its copy goes back to plain lines:
        // 2000012 becomes 12. The tree itself stays marked.
        Node own = *clip;
        moveLines(own, -(clip->Line / linesAFile) * linesAFile);
        state.Choices.push_back({addClip(ClipReader(_app, fileOf(*clip)).ReadClip(own, name)), 0});
    }
    else if (!clip || !text(*clip).empty()) // an empty name: the state animates nothing
        play(clip ? *clip : node, clip ? text(*clip) : name, 0);
}

// Returns the first clip that loads, or null. A name with "/" is taken as it is. Any other name
// replaces the "*" in each pattern, beside the file that holds the pattern: "Guard*" turns "Run"
// into "GuardRun". Without patterns, the clip is expected beside the controller.
std::shared_ptr<AnimationClip> ControllerReader::findClip(const Node& node, const std::string& name)
{
    std::vector<std::string> places;
    if (name.find('/') != std::string::npos)
        places.push_back(name);
    else if (_patterns.empty())
        places.push_back(PathBeside(_file, name));
    else
        for (const Node* pattern : _patterns)
            places.push_back(PathBeside(fileOf(*pattern), Replace(text(*pattern), "*", name)));
    for (const std::string& place : places)
        if (auto clip = _app.Resources.Load<AnimationClip>(place))
            return clip;
    for (const std::string& place : places)
        if (!_app.Resources.FileOf(place + ".clip").empty())
            return nullptr; // its error has already been reported
    // The state is kept, because code may request it. It then ends at once.
    _app.Log.Error(DataError(fileOf(node), node.Line % linesAFile, "there is no clip '" + places[0] + "'").what());
    return nullptr;
}

// States that play the same loaded clip share one entry. Entries are only appended, so indices
// stored earlier stay valid.
int ControllerReader::addClip(std::shared_ptr<AnimationClip> clip)
{
    std::vector<AnimatorController::Clip>& all = _made->Clips;
    auto known =
        std::find_if(all.begin(), all.end(), [&](const AnimatorController::Clip& c) { return c.Played == clip; });
    if (known == all.end())
        known = all.insert(all.end(), {std::move(clip), {}});
    return static_cast<int>(known - all.begin());
}

// --- Transitions ---

int ControllerReader::parameter(std::string_view name, const Node& at) const
{
    for (size_t i = 0; i < _made->Parameters.size(); ++i)
        if (_made->Parameters[i].Name == name)
            return static_cast<int>(i);
    fail(at, "there is no parameter '" + std::string(name) + "'");
}

// States are tried before groups, and a group stands for its initial state. Needs the finished
// first pass of readLayer, since a group's State is not known earlier.
int ControllerReader::target(const std::string& name, const Node& at, const AnimatorController::Layer& layer) const
{
    if (int state = layer.Find(name); state >= 0)
        return state;
    for (const auto& draft : _drafts)
        if (draft->IsGroup && draft->Path.ends_with("." + name))
            return draft->State;
    fail(at, "there is no state '" + name + "'");
}

// Searches from the draft outwards, so the innermost value wins.
const Node* ControllerReader::inherited(const Draft& draft, const char* member) const
{
    for (const Draft* from = &draft; from; from = from->Group)
        if (const Node* found = from->Source->Find(member))
            return found;
    return nullptr;
}

/// Adds the state's own transitions first, then those of the groups around it, from the inside out.
void ControllerReader::readTransitions(const Draft& draft, AnimatorController::Layer& layer)
{
    AnimatorController::State& state = layer.States[static_cast<size_t>(draft.State)];
    for (const Draft* from = &draft; from; from = from->Group)
        if (const Node* all = from->Source->Find("to"))
            for (const auto& [name, way] : all->Members())
            {
                // For the state "Base Layer.Air.Fall", a group's transition to "Air" is dropped
                // below, because the path contains ".Air.". The state's own transitions are kept
                // even if they lead back to it.
                int to = target(name, way, layer);
                // A transition of a whole group does not restart a state that is already active.
                if (from != &draft && (to == draft.State || state.Path.find("." + name + ".") != std::string::npos))
                    continue;
                // The items of a list are alternatives, so each becomes a separate transition.
                if (way.Is(Node::Kind::List))
                    for (const Node& either : way.Items())
                        addTransition(*from, either, to, -1, &either, state);
                else if (way.Is(Node::Kind::Record))
                {
                    expectMembers(way, {"when", "at", "fade"});
                    const Node* at = way.Find("at");
                    const Node* when = way.Find("when");
                    // Without "at", a transition with conditions gets -1, and one without
                    // conditions gets 1, the same value as for "then".
                    if (when && when->Is(Node::Kind::List))
                        for (const Node& either : when->Items())
                            addTransition(*from, way, to, at ? number(*at) : -1, &either, state);
                    else
                        addTransition(*from, way, to, at ? number(*at) : when ? -1.0f : 1.0f, when, state);
                }
                else
                    addTransition(*from, way, to, -1, &way, state);
            }
    if (const Node* then = draft.Source->Find("then"))
        addTransition(draft, *then, target(text(*then), *then, layer), 1, nullptr, state);
}

// Here `of` is the draft that declares the transition, so a missing fade is taken from there
// outwards, not from the state that receives the transition.
void ControllerReader::addTransition(const Draft& of, const Node& node, int to, float at, const Node* when,
                                     AnimatorController::State& state)
{
    AnimatorController::Transition transition;
    transition.To = to;
    transition.At = at;
    const Node* fade = node.Find("fade");
    if (!fade)
        fade = inherited(of, "fade");
    if (fade)
        transition.Fade = number(*fade);
    // "IsRunning && Speed > 0.5" is cut into two conditions of the same transition. The spaces
    // left around them vanish in readCondition.
    if (when)
        for (const std::string& condition : Split(Replace(text(*when), "&&", "&"), '&'))
            transition.When.push_back(readCondition(condition, *when));
    state.Transitions.push_back(std::move(transition));
}

/// Parses "IsRunning", "!IsRunning" or "Speed > 0.5".
AnimatorController::Condition ControllerReader::readCondition(std::string_view whole, const Node& at)
{
    using Test = AnimatorController::Condition::Test;
    std::vector<std::string> words = SplitAtWhiteSpace(whole);
    if (words.size() == 1)
    {
        // Bools are stored as 1 and 0, so "IsRunning" becomes "not equal to 0" and "!IsRunning"
        // "equal to 0". As an offset, `negated` skips the "!".
        bool negated = words[0].starts_with('!');
        return {parameter(std::string_view(words[0]).substr(negated), at), negated ? Test::Equal : Test::NotEqual, 0};
    }
    constexpr std::pair<std::string_view, Test> tests[] = {{"==", Test::Equal},   {"!=", Test::NotEqual},
                                                           {">", Test::Greater},  {"<", Test::Less},
                                                           {">=", Test::AtLeast}, {"<=", Test::AtMost}};
    // The sign needs white space on both sides; "Speed>0.5" would count as one word and be looked
    // up as a parameter.
    if (words.size() == 3)
        for (const auto& [sign, test] : tests)
            if (auto value = ToFloat(words[2]); words[1] == sign && value)
                return {parameter(words[0], at), test, *value};
    fail(at,
         "'" + std::string(whole) + "' is not a condition such as \"IsRunning\", \"!IsRunning\" or \"Speed > 0.5\"");
}

} // namespace tarnwick

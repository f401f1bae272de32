#include "engine/animation/ClipReader.h"
#include "engine/base/Quaternion.h"
#include "engine/describe/Values.h"
#include "engine/world/App.h"

namespace tarnwick
{

namespace
{
constexpr float shortest = 1.0f / 60; // for a clip that is a single pose

void put(PoseBook::Pose& pose, PoseBook::Entry entry)
{
    for (PoseBook::Entry& known : pose)
        if (known.Target == entry.Target && known.Adds == entry.Adds)
        {
            known = std::move(entry);
            return;
        }
    pose.push_back(std::move(entry));
}

ClipValue mirrored(ClipTarget::Kind what, ClipValue value)
{
    if (what == ClipTarget::Kind::Position)
        value.X = -value.X;
    else if (what == ClipTarget::Kind::Rotation)
        value.Y = -value.Y, value.Z = -value.Z;
    return value;
}

ClipCurve mirrored(ClipCurve curve)
{
    curve.Target.Path = MirroredName(curve.Target.Path);
    for (ClipKey& key : curve.Keys)
        key.Value = mirrored(curve.Target.What, key.Value);
    return curve;
}

/// Makes the second half of a stride: the same as the first half, but with the sides swapped.
void mirrorHalf(AnimationClip& clip, std::vector<ClipCurve>& curves)
{
    float half = clip.Length / 2;
    for (ClipCurve& curve : curves)
        std::erase_if(curve.Keys, [&](const ClipKey& key) { return key.Time >= half - 0.0001f; });
    for (const ClipCurve& first : std::vector<ClipCurve>(curves))
    {
        ClipCurve second = mirrored(first);
        for (ClipKey& key : second.Keys)
            key.Time += half;
        auto same =
            std::find_if(curves.begin(), curves.end(),
                         [&](const ClipCurve& c) { return c.Target == second.Target && c.Adds == second.Adds; });
        if (same == curves.end())
            curves.push_back(std::move(second));
        else
            same->Keys.insert(same->Keys.end(), second.Keys.begin(), second.Keys.end());
    }
    std::erase_if(clip.Events, [&](const ClipEvent& event) { return event.Time >= half - 0.0001f; });
    for (size_t i = 0, count = clip.Events.size(); i < count; ++i)
        clip.Events.push_back(
            {clip.Events[i].Time + half, MirroredName(clip.Events[i].Method), clip.Events[i].Argument});
}
} // namespace

// --- Names ---

std::string MirroredName(std::string_view name)
{
    auto isLower = [](char c) { return c >= 'a' && c <= 'z'; };
    std::string other;
    for (size_t i = 0; i < name.size(); ++i)
    {
        std::string_view rest = name.substr(i);
        if (rest.starts_with("Right"))
            other += "Left", i += 4;
        else if (rest.starts_with("Left"))
            other += "Right", i += 3;
        else if ((name[i] == 'R' || name[i] == 'L') && i > 0 && name[i - 1] != '/' &&
                 (isLower(name[i - 1]) || name[i - 1] == '_') && (rest.size() == 1 || !isLower(rest[1])))
            other += name[i] == 'R' ? 'L' : 'R';
        else
            other += name[i];
    }
    return other;
}

std::string DataName(const App& app, const std::filesystem::path& file)
{
    for (const std::filesystem::path& folder : app.Resources.Folders)
        if (std::string name = file.lexically_relative(folder).generic_string();
            !name.empty() && !name.starts_with(".."))
            return name;
    return file.generic_string();
}

std::string PathBeside(const std::string& file, const std::string& name)
{
    size_t slash = file.rfind('/');
    return name.find('/') != std::string::npos || slash == std::string::npos ? name : file.substr(0, slash + 1) + name;
}

const std::string* PoseBook::FindBone(std::string_view name) const
{
    auto found = Bones.find(name);
    return found != Bones.end() ? &found->second : Used ? Used->FindBone(name) : nullptr;
}

const PoseBook::Pose* PoseBook::FindPose(std::string_view name) const
{
    auto found = Poses.find(name);
    return found != Poses.end() ? &found->second : Used ? Used->FindPose(name) : nullptr;
}

const Limb* PoseBook::FindArm(const std::string& hand) const
{
    for (const Limb& arm : Arms)
        if (arm.End == hand)
            return &arm;
    return Used ? Used->FindArm(hand) : nullptr;
}

ClipReader::ClipReader(App& app, std::string file)
    : Reader(app.Types, std::move(file)), _app(app), _book(std::make_shared<PoseBook>())
{
}

/// A path may begin with a short name, as in "ArmR/Hand". It is enough to define the short name for one side.
std::string ClipReader::bonePath(const std::string& name, const Node& at) const
{
    if (name == ".")
        return {};
    size_t slash = name.find('/');
    std::string first = name.substr(0, slash), rest = slash == std::string::npos ? "" : name.substr(slash);
    if (const std::string* path = _book->FindBone(first))
        return *path + rest;
    if (const std::string* path = _book->FindBone(MirroredName(first)))
        return MirroredName(*path) + rest;
    if (_book->NamesBones())
        Fail(at, "there is no bone '" + first + "'");
    return name;
}

// --- Poses ---

std::shared_ptr<PoseBook> ClipReader::ReadPoses(const Node& node)
{
    for (const auto& [name, member] : Expect(node, Node::Kind::Record).Members())
        if (name != "use" && name != "bones" && name != "legs" && name != "arms" && name != "poses")
            Fail(member, "a file of poses has no '" + name + "'");
    readBook(node);
    return _book;
}

void ClipReader::readBook(const Node& node)
{
    if (const Node* use = node.Find("use"))
    {
        std::string path = PathBeside(File, Expect(*use, Node::Kind::Text).Text());
        _book->Used = _app.Resources.Load<PoseBook>(path);
        if (!_book->Used)
            Fail(*use, "there are no usable poses '" + path + "'");
    }
    if (const Node* bones = node.Find("bones"))
        for (const auto& [name, path] : Expect(*bones, Node::Kind::Record).Members())
        {
            const std::string& text = Expect(path, Node::Kind::Text).Text();
            size_t slash = text.find('/');
            // Its first part may itself be a short name.
            const std::string* first = _book->FindBone(std::string_view(text).substr(0, slash));
            _book->Bones[name] = text == "."                           ? ""
                                 : first && slash != std::string::npos ? *first + text.substr(slash)
                                                                       : text;
        }
    if (const Node* legs = node.Find("legs"))
        for (const auto& [foot, leg] : Expect(*legs, Node::Kind::Record).Members())
            readLimb(foot, leg, false);
    if (const Node* arms = node.Find("arms"))
        for (const auto& [hand, arm] : Expect(*arms, Node::Kind::Record).Members())
            readLimb(hand, arm, true);
    if (const Node* poses = node.Find("poses"))
        for (const auto& [name, pose] : Expect(*poses, Node::Kind::Record).Members())
            _book->Poses[name] = readPose(pose, {});
}

/// Describing one side is enough; the other one is mirrored.
void ClipReader::readLimb(const std::string& end, const Node& node, bool isArm)
{
    auto member = [&](const char* name) -> const Node&
    {
        const Node* found = Expect(node, Node::Kind::Record).Find(name);
        if (!found)
            Fail(node, "'" + end + "' needs its \"" + name + '"');
        return *found;
    };
    auto point = [&](const char* name)
    {
        const ClipValue value = readValue(member(name), name);
        return Vector3(value.X, value.Y, value.Z);
    };
    auto bone = [&](const char* name) { return bonePath(Expect(member(name), Node::Kind::Text).Text(), member(name)); };
    Limb limb;
    limb.End = bonePath(end, node);
    if (isArm)
    {
        limb.Upper = bone("upper"), limb.Lower = bone("lower");
        limb.Root = point("shoulder"), limb.Middle = point("elbow"), limb.Last = point("wrist");
        limb.Fist = point("fist");
    }
    else
    {
        limb.Upper = bone("thigh"), limb.Lower = bone("shin");
        limb.Root = point("hip"), limb.Middle = point("knee"), limb.Last = point("ankle");
        limb.Heel = point("heel"), limb.Toe = point("toe");
    }
    std::vector<Limb>& limbs = isArm ? _book->Arms : _book->Legs;
    limbs.push_back(limb);
    for (std::string* path : {&limb.Upper, &limb.Lower, &limb.End})
        *path = MirroredName(*path);
    for (Vector3* at : {&limb.Root, &limb.Middle, &limb.Last, &limb.Heel, &limb.Toe, &limb.Fist})
        at->X = -at->X;
    limbs.push_back(limb);
}

/// Reads a pose or a key: other poses, unchanged or mirrored, with single bones on top.
ClipReader::Pose ClipReader::readPose(const Node& node, std::initializer_list<std::string_view> others)
{
    Pose pose;
    for (const auto& [name, member] : Expect(node, Node::Kind::Record).Members())
    {
        if (std::find(others.begin(), others.end(), name) != others.end())
            continue;
        bool turned = name == "mirrored";
        if (!turned && name != "pose")
        {
            readBone(name, member, pose);
            continue;
        }
        auto take = [&](const Node& from)
        {
            const Pose* known = _book->FindPose(Expect(from, Node::Kind::Text).Text());
            if (!known)
                Fail(from, "there is no pose '" + from.Text() + "'");
            for (PoseBook::Entry entry : Pose(*known))
            {
                if (turned)
                    entry.Value = mirrored(entry.Target.What, entry.Value),
                    entry.Target.Path = MirroredName(entry.Target.Path);
                put(pose, std::move(entry));
            }
        };
        if (member.Is(Node::Kind::List))
            std::for_each(member.Items().begin(), member.Items().end(), take);
        else
            take(member);
    }
    return pose;
}

void ClipReader::readBone(const std::string& name, const Node& node, Pose& into)
{
    using Kind = ClipTarget::Kind;
    std::string path = bonePath(name, node);
    auto add = [&](Kind what, bool adds, const Node& value, std::string field = {}) {
        put(into, {{path, what, std::move(field)}, adds, readValue(value, name), {}});
    };
    if (node.Is(Node::Kind::Bool))
        return add(Kind::Active, false, node);
    if (node.Is(Node::Kind::List))
        return add(Kind::Rotation, false, node);
    const Node* ease = nullptr;
    for (const auto& [member, value] : Expect(node, Node::Kind::Record).Members())
    {
        if (member == "rotation" || member == "turn")
            add(Kind::Rotation, member == "turn", value);
        else if (member == "position" || member == "move")
            add(Kind::Position, member == "move", value);
        else if (member == "step" || member == "roll")
            add(member == "step" ? Kind::Position : Kind::Rotation, false, value, Limbs::Step);
        else if (member == "reach" || member == "point")
            add(member == "reach" ? Kind::Position : Kind::Rotation, false, value, Limbs::Reach);
        else if (member == "scale")
            add(Kind::Scale, false, value);
        else if (member == "active")
            add(Kind::Active, false, value);
        else if (member == "ease")
            ease = &value;
        else if (member.find('.') != std::string::npos)
            add(Kind::Field, member[0] == '+', value, member.substr(member[0] == '+'));
        else
            Fail(value, "a bone has no '" + member + "'");
    }
    if (ease)
        for (PoseBook::Entry& entry : into)
            if (entry.Target.Path == path)
                entry.Ease = readEase(*ease);
}

ClipValue ClipReader::readValue(const Node& node, const std::string& what)
{
    if (node.Is(Node::Kind::Bool))
        return {node.Bool() ? 1.0f : 0.0f};
    if (node.IsNumber())
    {
        float number = static_cast<float>(node.Real());
        return {number, number, number, number}; // the same scale on all axes
    }
    if (node.Is(Node::Kind::Text))
    {
        Colour colour;
        ValueOps<Colour>::Read(*this, node, colour);
        return {colour.R, colour.G, colour.B, colour.A};
    }
    if (!node.Is(Node::Kind::List) || node.Items().size() < 2 || node.Items().size() > 4)
        Fail(node, "'" + what + "' needs 2 to 4 numbers");
    float numbers[4] = {};
    for (size_t i = 0; i < node.Items().size(); ++i)
        numbers[i] = static_cast<float>(Real(node.Items()[i]));
    return {numbers[0], numbers[1], numbers[2], numbers[3]};
}

ClipEase ClipReader::readEase(const Node& node)
{
    const std::string& text = Expect(node, Node::Kind::Text).Text();
    ClipEase ease;
    if (text == "Hold")
        ease.How = ClipEase::Way::Hold;
    else if (text == "Flow")
        ease.How = ClipEase::Way::Flow;
    else if (!EnumValue(text, ease.Ease))
        Fail(node, "there is no ease '" + text + "'");
    return ease;
}

// --- Clips ---

std::shared_ptr<AnimationClip> ClipReader::loadClip(const Node& name)
{
    std::string path = PathBeside(File, Expect(name, Node::Kind::Text).Text());
    std::shared_ptr<AnimationClip> clip = _app.Resources.Load<AnimationClip>(path);
    if (!clip)
        Fail(name, "there is no usable clip '" + path + "'");
    return clip;
}

std::shared_ptr<AnimationClip> ClipReader::ReadClip(const Node& node, std::string name)
{
    for (const auto& [member, value] : Expect(node, Node::Kind::Record).Members())
    {
        constexpr std::string_view known[] = {"name", "length", "loops",      "ease",    "use",  "bones",
                                              "legs", "arms",   "holds",      "poses",   "clip", "mirrored",
                                              "add",  "lag",    "secondHalf", "heading", "keys"};
        if (std::find(std::begin(known), std::end(known), member) == std::end(known))
            Fail(value, "a clip has no '" + member + "'");
    }
    auto clip = std::make_shared<AnimationClip>();
    clip->Name = std::move(name);
    if (const Node* own = node.Find("name"))
        clip->Name = Expect(*own, Node::Kind::Text).Text();
    if (const Node* ease = node.Find("ease"))
        _ease = readEase(*ease);
    readBook(node);

    std::vector<ClipCurve> curves;
    const Node* other = node.Find("clip");
    bool turned = !other && (other = node.Find("mirrored"));
    clip->Length = 0;
    if (other)
    {
        std::shared_ptr<AnimationClip> from = loadClip(*other);
        clip->Length = from->Length;
        clip->Loops = from->Loops;
        clip->Events = from->Events;
        // A clip that knows the limbs can change where they go.
        for (const ClipCurve& curve : node.Find("use") ? from->Written : from->Curves())
            curves.push_back(turned ? mirrored(curve) : curve);
        if (turned)
            for (ClipEvent& event : clip->Events)
                event.Method = MirroredName(event.Method);
    }
    if (const Node* loops = node.Find("loops"))
        clip->Loops = Expect(*loops, Node::Kind::Bool).Bool();

    std::vector<ClipCurve> own;
    std::vector<ClipEvent> events;
    float time = 0;
    if (const Node* keys = node.Find("keys"))
        for (const Node& key : Expect(*keys, Node::Kind::List).Items())
        {
            const Node* at = Expect(key, Node::Kind::Record).Find("time");
            const Node* after = key.Find("after");
            float before = time;
            if (at)
                time = static_cast<float>(Real(*at));
            else if (after)
                time += static_cast<float>(Real(*after));
            else if (&key != &keys->Items()[0])
                Fail(key, "a key needs its \"time\", or how long \"after\" the previous key it is");
            if (time < before)
                Fail(key, "this key is earlier than the one above it");
            const Node* ease = key.Find("ease");
            ClipEase way = ease ? readEase(*ease) : _ease;
            for (const PoseBook::Entry& entry : readPose(key, {"time", "after", "ease", "call"}))
            {
                auto curve =
                    std::find_if(own.begin(), own.end(),
                                 [&](const ClipCurve& c) { return c.Target == entry.Target && c.Adds == entry.Adds; });
                if (curve == own.end())
                    curve = own.insert(own.end(), {entry.Target, entry.Adds, {}});
                curve->Keys.push_back({time, entry.Value, entry.Ease.value_or(way)});
            }
            if (const Node* calls = key.Find("call"))
                readCalls(*calls, time, events);
        }
    if (const Node* half = node.Find("secondHalf"); half && Expect(*half, Node::Kind::Text).Text() != "mirrored")
        Fail(*half, "\"secondHalf\" can only be \"mirrored\"");
    if (!own.empty() || !events.empty())
        clip->Length = std::max(clip->Length, node.Find("secondHalf") ? time * 2 : time);
    if (const Node* length = node.Find("length"))
    {
        clip->Length = static_cast<float>(Real(*length));
        if (clip->Length <= 0 || clip->Length < time)
            Fail(*length, "a clip cannot end before its last key");
    }
    clip->Length = std::max(clip->Length, shortest);

    std::erase_if(
        curves, [&](const ClipCurve& curve)
        { return std::any_of(own.begin(), own.end(), [&](const ClipCurve& c) { return c.Target == curve.Target; }); });
    curves.insert(curves.end(), own.begin(), own.end());
    if (!events.empty())
        clip->Events = std::move(events);
    if (node.Find("secondHalf"))
        mirrorHalf(*clip, curves);
    if (const Node* bones = node.Find("lag"))
        lag(*bones, *clip, curves);
    if (const Node* added = node.Find("add"))
        for (const Node& movement : Expect(*added, Node::Kind::List).Items())
            addMovement(movement, *clip, curves);
    if (const Node* way = node.Find("heading"))
        head(static_cast<float>(Real(*way)), curves);
    clip->Written = curves;
    for (const PoseBook* book = _book.get(); book; book = book->Used.get())
    {
        for (const Limb& leg : book->Legs)
            Limbs::Walk(leg, *clip, curves);
        for (const Limb& arm : book->Arms)
            Limbs::Stretch(arm, *clip, curves);
    }
    if (const Node* held = node.Find("holds"))
        hold(*held, *clip, curves);
    clip->SetCurves(std::move(curves));
    return clip;
}

/// Turns steps that lead forwards by this many degrees to the right. The body leans in that direction too.
void ClipReader::head(float degrees, std::vector<ClipCurve>& curves)
{
    const Quaternion turn = Quaternion::AroundAxis(degrees, Vector3::Up());
    for (ClipCurve& curve : curves)
    {
        const bool isBody = curve.Target.Path.empty(), leans = curve.Target.What == ClipTarget::Kind::Rotation;
        if (!isBody && (leans || curve.Target.Field != Limbs::Step))
            continue;
        for (ClipKey& key : curve.Keys)
        {
            ClipValue& value = key.Value;
            // Leaning forwards is a rotation around x; leaning to the right, around -z.
            const Vector3 way = turn * (leans ? Vector3(-value.Z, 0, value.X) : Vector3(value.X, 0, value.Z));
            (leans ? value.X : value.Z) = way.Z;
            (leans ? value.Z : value.X) = leans ? -way.X : way.X;
        }
    }
}

/// { "HandL": { "HandR": [0, 0, 0.3] } } makes the left hand hold the object in the right hand.
void ClipReader::hold(const Node& node, const AnimationClip& clip, std::vector<ClipCurve>& curves)
{
    for (const auto& [hand, grip] : Expect(node, Node::Kind::Record).Members())
        for (const auto& [other, at] : Expect(grip, Node::Kind::Record).Members())
        {
            const Limb *arm = _book->FindArm(bonePath(hand, grip)), *leads = _book->FindArm(bonePath(other, at));
            if (!arm || !leads)
                Fail(grip, "the poses describe no arm for '" + (arm ? other : hand) + "'");
            const ClipValue point = readValue(at, other);
            Limbs::Hold(*arm, *leads, {point.X, point.Y, point.Z}, clip, curves);
        }
}

/// Accepts "Name", { "Name": argument }, or a list of those.
void ClipReader::readCalls(const Node& node, float time, std::vector<ClipEvent>& into)
{
    if (node.Is(Node::Kind::List))
        for (const Node& item : node.Items())
            readCalls(item, time, into);
    else if (node.Is(Node::Kind::Text))
        into.push_back({time, node.Text(), {}});
    else
        for (const auto& [method, argument] : Expect(node, Node::Kind::Record).Members())
            into.push_back({time, method, argument});
}

/// Delays some parts slightly behind the rest, which gives a movement weight.
void ClipReader::lag(const Node& node, const AnimationClip& clip, std::vector<ClipCurve>& curves)
{
    for (const auto& [name, value] : Expect(node, Node::Kind::Record).Members())
    {
        std::string path = bonePath(name, value);
        float late = static_cast<float>(Real(value));
        for (ClipCurve& curve : curves)
        {
            std::vector<ClipKey>& keys = curve.Keys;
            if (curve.Target.Path != path || keys.size() < 2)
                continue;
            if (!clip.Loops) // both ends stay unchanged: the movement begins and ends as defined
            {
                for (size_t i = 1; i + 1 < keys.size(); ++i)
                    keys[i].Time = std::min(keys[i].Time + late, keys.back().Time);
                continue;
            }
            if (keys.front().Time <= 0 && keys.back().Time >= clip.Length)
            {
                if (!(keys.front().Value == keys.back().Value))
                    continue; // it turns on and on, so there is nothing to delay
                keys.front().Ease = keys.back().Ease;
                keys.pop_back();
            }
            for (ClipKey& key : keys)
                key.Time = Repeat(key.Time + late, clip.Length);
            std::stable_sort(keys.begin(), keys.end(),
                             [](const ClipKey& a, const ClipKey& b) { return a.Time < b.Time; });
        }
    }
}

/// Adds the movement of another clip, relative to its own first keys.
void ClipReader::addMovement(const Node& node, AnimationClip& clip, std::vector<ClipCurve>& curves)
{
    const Node* name = node.Is(Node::Kind::Text) ? &node : Expect(node, Node::Kind::Record).Find("clip");
    if (!name)
        Fail(node, "an added movement needs a \"clip\"");
    const Node* part = node.Find("amount");
    float amount = part ? static_cast<float>(Real(*part)) : 1;
    std::shared_ptr<AnimationClip> from = loadClip(*name);
    // A loop is stretched slightly, so that a whole number of rounds fits.
    int rounds = from->Loops ? std::max(1, RoundToInt(clip.Length / from->Length)) : 1;
    float stretch = from->Loops ? clip.Length / (static_cast<float>(rounds) * from->Length) : 1;
    for (const ClipCurve& source : from->Curves())
    {
        if (source.Target.What == ClipTarget::Kind::Active || source.Keys.empty())
            continue;
        ClipCurve curve{source.Target, true, {}};
        ClipValue first = source.Adds ? ClipValue() : source.Keys.front().Value;
        for (int round = 0; round < rounds; ++round)
            for (const ClipKey& key : source.Keys)
            {
                float time = (key.Time + static_cast<float>(round) * from->Length) * stretch;
                if (time <= clip.Length && (curve.Keys.empty() || time > curve.Keys.back().Time))
                    curve.Keys.push_back({time, (key.Value - first) * amount, key.Ease});
            }
        curves.push_back(std::move(curve));
    }
}

} // namespace tarnwick

#include "tools/levels/Keys.h"
#include "engine/base/Text.h"
#include "level/staging/LevelEditorPlaySound.h"
#include "level/staging/PlayAnimationOnCharacter.h"
#include "level/staging/PlayRealtimeSpeech.h"
#include "level/timeline/LevelEditorAnimationManager.h"
#include "presentation/speech/PlaySpeechSequence.h"

namespace tarnwick
{

namespace
{
/// The words of a key, and how many arguments each takes.
struct KeyWord
{
    const char* Name;
    size_t Least, Most;
};
constexpr KeyWord keyWords[] = {{"at", 2, 3},    {"move", 2, 3},  {"turn", 1, 3}, {"face", 2, 3},
                                {"scale", 1, 3}, {"in", 1, 1},    {"ease", 1, 1}, {"upper", 1, 1},
                                {"legs", 1, 1},  {"sound", 1, 1}, {"say", 1, 1},  {"sentence", 2, 2}};

const KeyWord* keyWordOf(const std::string& word)
{
    const auto found = std::ranges::find(keyWords, word, &KeyWord::Name);
    return found == std::end(keyWords) ? nullptr : found;
}

std::vector<std::string> keyWordNames()
{
    std::vector<std::string> names;
    for (const KeyWord& word : keyWords)
        names.emplace_back(word.Name);
    return names;
}

bool isValueOfKey(const std::string& word)
{
    const size_t sign = word.find_first_of("=\"(<>!");
    return sign != 0 && sign != word.npos && word[sign] == '=' && word.substr(sign, 2) != "==";
}

bool isTime(const std::string& word)
{
    return word.starts_with("then") || std::isdigit(static_cast<unsigned char>(word[0])) ||
           std::string_view("+-(.").find(word[0]) != std::string_view::npos;
}
} // namespace

// --- Reading ---

std::vector<RecipeKey> KeyReader::Read(const std::vector<RecipeLine>& lines)
{
    read(lines, nullptr);
    return std::move(_keys);
}

void KeyReader::read(const std::vector<RecipeLine>& lines, const RecipeKey* above)
{
    for (const RecipeLine& line : lines)
        try
        {
            const RecipeKey key = keyOf(line, above);
            _began = key.Time;
            _over = std::max(_over, key.Time + key.Duration);
            _keys.push_back(key);
            read(line.Below, &key);
        }
        catch (const std::invalid_argument& error)
        {
            line.Fail(error.what());
        }
}

double KeyReader::timeOf(const std::string& word) const
{
    if (word.starts_with("then"))
        return _over + (word.size() > 4 ? number(word.substr(word[4] == '+' ? 5 : 4)) : 0);
    return word[0] == '+' ? _began + number(word.substr(1)) : number(word);
}

RecipeKey KeyReader::keyOf(const RecipeLine& line, const RecipeKey* above)
{
    const std::vector<std::string>& words = line.Words;
    size_t next = isTime(words[0]);
    RecipeKey key{&line, next ? timeOf(words[0]) : above ? above->Time : _began};
    if (!(key.Time >= 0 && key.Time < 36000))
        throw std::invalid_argument("an animation cannot have a key at second " + ToText(key.Time));
    if (next == words.size()) // only a time, which the lines below it use
        return key;
    if (words[next] == "end")
    {
        if (next + 1 < words.size())
            throw std::invalid_argument("nothing can follow 'end'");
        return key;
    }
    if (!keyWordOf(words[next]) && !isValueOfKey(words[next]))
        _who = words[next++];
    else if (_who.empty())
        throw std::invalid_argument("the object to animate is missing");
    key.Who = _who;
    if (next == words.size() && line.Below.empty())
        throw std::invalid_argument("the action of '" + key.Who + "' is missing");
    while (next < words.size())
    {
        const std::string& word = words[next++];
        if (isValueOfKey(word))
        {
            const size_t sign = word.find('=');
            key.Values.emplace_back(word.substr(0, sign), Resolve(word.substr(sign + 1), _names, _chance));
            continue;
        }
        const KeyWord* known = keyWordOf(word);
        if (!known && std::isupper(static_cast<unsigned char>(word[0])))
        {
            key.Moments.emplace_back(AnimatedPropertyType::CallMethod, word);
            continue;
        }
        if (!known)
            throw std::invalid_argument("unknown word '" + word + "'" + Suggestion(word, keyWordNames()));
        // Takes numbers until another word follows. A capital letter begins a call.
        const size_t first = next;
        while (next < words.size() && next - first < known->Most &&
               (known->Least == known->Most || (!keyWordOf(words[next]) && !isValueOfKey(words[next]) &&
                                                !std::isupper(static_cast<unsigned char>(words[next][0])))))
            ++next;
        if (next - first < known->Least || (known->Least == 1 && next - first == 2))
            throw std::invalid_argument("'" + word + "' takes " + std::to_string(known->Least) +
                                        (known->Most > known->Least ? " or " + std::to_string(known->Most) : "") +
                                        (known->Most == 1 ? " word" : " words"));
        say(key, word, std::span(words).subspan(first, next - first));
    }
    return key;
}

void KeyReader::say(RecipeKey& key, const std::string& word, std::span<const std::string> arguments) const
{
    const auto vector = [&]
    {
        std::vector<float> all;
        for (const std::string& argument : arguments)
            all.push_back(static_cast<float>(number(argument)));
        return all;
    };
    const auto ground = [&] // two numbers are a point on the ground
    {
        const std::vector<float> all = vector();
        return Vector3(all[0], all.size() == 3 ? all[1] : 0, all.back());
    };
    if (word == "at")
        key.Place = _frame.Place(ground());
    else if (word == "move")
        key.Move = _frame.Place(ground()) - _frame.Place({});
    else if (word == "face")
        key.Face = _frame.Place(ground());
    else if (word == "turn")
    {
        const std::vector<float> all = vector();
        key.Turn = all.size() == 1 ? Vector3(0, all[0], 0) : Vector3(all[0], all[1], all[2]);
        if (_frame.IsMirrored)
            key.Turn = Vector3(key.Turn->X, -key.Turn->Y, -key.Turn->Z);
    }
    else if (word == "scale")
    {
        const std::vector<float> all = vector();
        key.Scale = all.size() == 1 ? Vector3::One() * all[0] : Vector3(all[0], all[1], all[2]);
    }
    else if (word == "in")
        key.Duration = number(arguments[0]);
    else if (word == "ease")
    {
        if (!EnumValue(arguments[0], key.Ease))
        {
            std::vector<std::string> known;
            for (const EnumEntry& entry : EnumEntries<Ease>())
                known.emplace_back(entry.Name);
            throw std::invalid_argument("there is no ease '" + arguments[0] + "'" + Suggestion(arguments[0], known));
        }
    }
    else if (word == "sentence")
        key.Moments.emplace_back(AnimatedPropertyType::PlaySpeechSentence,
                                 arguments[0] + "|" + ToText(static_cast<int>(number(arguments[1]))));
    else
        key.Moments.emplace_back(word == "upper"   ? AnimatedPropertyType::PlayUpperAnimation
                                 : word == "legs"  ? AnimatedPropertyType::PlayLegsAnimation
                                 : word == "sound" ? AnimatedPropertyType::PlaySound
                                                   : AnimatedPropertyType::Speak,
                                 Resolve(arguments[0], _names, _chance));
}

// --- Tracks ---

int TrackMaker::frameOf(double seconds)
{
    return static_cast<int>(std::lround(seconds * LevelEditorAnimationManager::SamplesPerSecond));
}

/// The game moves things in a straight line and at constant speed between two keys. Any other movement gets additional
/// keys on the way.
template <class T, class Mix>
void TrackMaker::go(Way<T>& way, const RecipeKey& key, const T& to, int leastSteps, Mix mix)
{
    const int begin = frameOf(key.Time), length = frameOf(key.Time + key.Duration) - begin;
    if (begin < way.Frame)
        throw std::invalid_argument("its previous movement lasts until second " +
                                    ToText(way.Frame / double(LevelEditorAnimationManager::SamplesPerSecond)));
    if (length == 0)
    {
        // A jump, possibly in the frame in which another movement ends.
        if (const auto there = way.Stops.find(begin); there != way.Stops.begin() && there != way.Stops.end())
        {
            const auto& [frame, value] = *std::prev(there);
            const float part = static_cast<float>(begin - 1 - frame) / static_cast<float>(begin - frame);
            way.Stops.try_emplace(begin - 1, mix(value, there->second, part));
        }
        else if (begin > 0)
            way.Stops.try_emplace(begin - 1, way.Last);
        way.Stops.insert_or_assign(begin, to);
    }
    else
    {
        way.Stops.insert_or_assign(begin, way.Last);
        const int curve = key.Ease == Ease::Linear ? 1 : key.Ease < Ease::Linear ? 16 : 48;
        const int steps = std::min(length, std::max(curve, leastSteps));
        for (int step = 1; step <= steps; ++step)
        {
            const int frame = length * step / steps;
            const float part = EaseAt(key.Ease, static_cast<float>(frame) / static_cast<float>(length));
            way.Stops.insert_or_assign(begin + frame,
                                       frame == length && key.Ease != Ease::Punch ? to : mix(way.Last, to, part));
        }
    }
    if (key.Ease != Ease::Punch)
        way.Last = to;
    way.Frame = begin + length;
}

void TrackMaker::Add(const RecipeKey& key, const AnimatedThing& thing)
{
    LastUntil(key.Time + key.Duration);
    if (key.Duration < 0)
        throw std::invalid_argument("a duration cannot be negative");
    auto [place, isNew] = _moved.try_emplace(thing.Index);
    Moved& moved = place->second;
    if (isNew)
    {
        moved.Thing = thing;
        moved.Place.Last = thing.Position, moved.Scale.Last = thing.Scale;
        moved.Heading.Last = {thing.Rotation, {}};
    }
    const auto mixVectors = [](const Vector3& from, const Vector3& to, float part)
    { return LerpUnclamped(from, to, part); };
    if (key.Place || key.Move)
        go(moved.Place, key, key.Place.value_or(thing.Position) + key.Move.value_or(Vector3()), 1, mixVectors);
    if (key.Scale)
        go(moved.Scale, key, Scale(thing.Scale, *key.Scale), 1, mixVectors);
    if (key.Turn || key.Face)
    {
        Facing to{thing.Rotation, key.Turn.value_or(Vector3())};
        if (key.Face)
        {
            const Vector3 way = *key.Face - moved.Place.Last;
            if (way.Length() < 0.001f)
                throw std::invalid_argument(
                    "it is already at the point after 'face', so there is no direction to turn to");
            to.From = Quaternion::Look(way);
        }
        const Facing& from = moved.Heading.Last;
        const bool isSpin = from.From == to.From;
        // Rotations take the shortest way, so a long one needs stops.
        const Vector3 turn = to.Turn - from.Turn;
        const float degrees = isSpin ? std::abs(turn.X) + std::abs(turn.Y) + std::abs(turn.Z) : 180;
        go(moved.Heading, key, to, static_cast<int>(degrees / (thing.Foot == Vector3() ? 20 : 8)) + 1,
           [&](const Facing& a, const Facing& b, float part)
           {
               return isSpin ? Facing{a.From, LerpUnclamped(a.Turn, b.Turn, part)}
                             : Facing{Slerp(a.Rotation(), b.Rotation(), part), {}};
           });
    }
    for (const auto& [field, text] : key.Values)
        setValue(moved, key, field, text);
    for (const auto& [type, what] : key.Moments)
        addMoment(moved, key, type, what);
}

void TrackMaker::setValue(Moved& moved, const RecipeKey& key, const std::string& field, const std::string& text)
{
    std::vector<std::string> known;
    for (const auto& value : *moved.Thing.Values)
    {
        const auto* number = dynamic_cast<const CustomInspectorFloatValue*>(value.get());
        const auto* flag = dynamic_cast<const CustomInspectorBoolValue*>(value.get());
        if (!(number && number->CanBeAnimated()) && !(flag && flag->CanBeAnimated()))
            continue;
        known.push_back(value->FieldName);
        if (field != value->FieldName && field != value->ClassName + "." + value->FieldName)
            continue;
        const std::pair address(value->ClassName, value->FieldName);
        if (number)
        {
            const std::optional<float> wanted = ToFloat(text);
            if (!wanted || !std::isfinite(*wanted))
                throw std::invalid_argument(field + " must be a number, not '" + text + "'");
            Way<Vector3>& way = moved.Numbers.try_emplace(address, Way<Vector3>{{number->Value, 0, 0}}).first->second;
            go(way, key, Vector3(*wanted, 0, 0), 1,
               [](const Vector3& from, const Vector3& to, float part) { return LerpUnclamped(from, to, part); });
            return;
        }
        const bool isOn = text == "yes" || text == "true" || text == "1";
        if (!isOn && text != "no" && text != "false" && text != "0")
            throw std::invalid_argument(field + " must be yes or no, not '" + text + "'");
        std::map<int, bool>& keys = moved.Flags[address];
        keys.try_emplace(0, flag->Value);
        keys.insert_or_assign(frameOf(key.Time), isOn);
        return;
    }
    const std::string guess = Suggestion(field, known);
    throw std::invalid_argument("animations cannot change '" + field + "' of '" + key.Who + "'" +
                                (guess.empty() && !known.empty() ? "; they can change " + Join(known, ", ") : guess));
}

void TrackMaker::addMoment(Moved& moved, const RecipeKey& key, AnimatedPropertyType type, const std::string& what)
{
    const Object& thing = *moved.Thing.Kind->Template;
    const auto needs = [&](bool has, const char* ability)
    {
        if (!has)
            throw std::invalid_argument("'" + key.Who + "' " + ability);
    };
    if (type == AnimatedPropertyType::PlaySound)
        needs(thing.Find<LevelEditorPlaySound>(), "cannot play sounds");
    else if (type == AnimatedPropertyType::Speak)
        needs(thing.Find<PlayRealtimeSpeech>(), "cannot speak");
    else if (type == AnimatedPropertyType::PlaySpeechSentence)
        needs(thing.Find<PlaySpeechSequence>(), "cannot say sentences of sequences");
    else if (type != AnimatedPropertyType::CallMethod)
        needs(thing.Find<PlayAnimationOnCharacter>(), "is not a robot");
    else
    {
        const std::vector<std::string> known = moved.Thing.Kind->Calls();
        const std::string guess = Suggestion(what, known);
        if (std::ranges::count(known, what) == 0)
            throw std::invalid_argument("'" + key.Who + "' cannot " + what +
                                        (guess.empty() && !known.empty() ? "; it can " + Join(known, ", ") : guess));
    }
    // A track holds one key per frame, so a second one moves to a later frame.
    std::map<int, std::string>& keys = moved.Moments[type];
    int frame = frameOf(key.Time);
    while (!keys.try_emplace(frame, what).second)
        ++frame;
}

namespace
{
template <class Track, class Key, class T, class Value>
std::shared_ptr<Track> trackOf(int target, AnimatedPropertyType type, const std::map<int, T>& stops, Value value)
{
    if (stops.empty())
        return nullptr;
    auto track = std::make_shared<Track>();
    track->TargetObjectID = target;
    track->PropertyType = type;
    for (const auto& [frame, stop] : stops)
    {
        auto key = std::make_shared<Key>();
        key->Frame = frame;
        key->Value = value(stop);
        track->Keyframes.push_back(std::move(key));
    }
    track->RefreshKeyframeSubclassList();
    return track;
}

Vector3 tidyPoint(const Vector3& point)
{
    const auto tidy = [](float number) { return std::round(number * 1000) / 1000 + 0.0f; };
    return {tidy(point.X), tidy(point.Y), tidy(point.Z)};
}
} // namespace

void TrackMaker::write(const Moved& moved)
{
    const int id = moved.Thing.Index;
    AnimatedTracks tracks;
    const auto rotation = trackOf<AnimatedVector3Track, AnimatedVector3Keyframe>(
        id, AnimatedPropertyType::Rotation, moved.Heading.Stops,
        [](const Facing& heading) { return tidyPoint(heading.Rotation().Euler()); });
    const auto scale = trackOf<AnimatedVector3Track, AnimatedVector3Keyframe>(id, AnimatedPropertyType::Scale,
                                                                              moved.Scale.Stops, tidyPoint);
    // The level stores the position of the thing's origin, which swings around its foot when it turns.
    std::map<int, Vector3> places = moved.Place.Stops;
    const Vector3& foot = moved.Thing.Foot;
    const bool swings = foot != Vector3() && (rotation || scale);
    if (places.empty() && swings)
        places.emplace(0, moved.Thing.Position);
    auto position = trackOf<AnimatedVector3Track, AnimatedVector3Keyframe>(id, AnimatedPropertyType::Position, places,
                                                                           [](const Vector3& place) { return place; });
    if (position)
    {
        std::map<int, Vector3> origins;
        for (const auto* track : {position.get(), swings ? rotation.get() : nullptr, swings ? scale.get() : nullptr})
            for (size_t i = 0; track && i < track->Keyframes.size(); ++i)
                origins[track->Keyframes[i]->Frame];
        for (auto& [frame, origin] : origins)
            origin = position->GetValueAt(frame) -
                     (rotation ? rotation->GetQuaternionValueAt(frame) : moved.Thing.Rotation) *
                         tarnwick::Scale(foot, scale ? scale->GetValueAt(frame) : moved.Thing.Scale);
        position = trackOf<AnimatedVector3Track, AnimatedVector3Keyframe>(id, AnimatedPropertyType::Position, origins,
                                                                          tidyPoint);
    }
    tracks = {position, rotation, scale};
    for (const auto& [address, way] : moved.Numbers)
    {
        const auto track = trackOf<AnimatedFloatTrack, AnimatedFloatKeyframe>(
            id, AnimatedPropertyType::FloatValue, way.Stops, [](const Vector3& value) { return value.X; });
        std::tie(track->ClassName, track->FieldName) = address;
        tracks.push_back(track);
    }
    for (const auto& [address, keys] : moved.Flags)
    {
        const auto track = trackOf<AnimatedBoolTrack, AnimatedBoolKeyframe>(id, AnimatedPropertyType::BoolValue, keys,
                                                                            [](bool value) { return value; });
        std::tie(track->ClassName, track->FieldName) = address;
        tracks.push_back(track);
    }
    for (const auto& [type, keys] : moved.Moments)
        tracks.push_back(trackOf<AnimatedStringTrack, AnimatedStringKeyframe>(
            id, type, keys, [](const std::string& what) { return what; }));
    std::erase(tracks, nullptr);
    std::ranges::stable_sort(tracks, {}, [](const auto& track) { return track->GetPropertySortPriority(); });
    std::ranges::move(tracks, std::back_inserter(_tracks));
}

AnimatedTracks TrackMaker::Finish()
{
    for (const auto& [index, moved] : _moved)
        write(moved);
    // An animation ends with its last key.
    const auto last = std::ranges::max_element(_tracks, {}, [](const auto& track) { return track->GetMaxFrame(); });
    if (last != _tracks.end() && (*last)->GetMaxFrame() < _end)
    {
        // Any track whose value can simply stay will do. A moment would fire twice.
        const auto rests = std::ranges::find_if(_tracks, [](const auto& track)
                                                { return !std::dynamic_pointer_cast<AnimatedStringTrack>(track); });
        if (rests == _tracks.end())
            throw std::invalid_argument(
                "'end' has no effect here: an animation that only makes calls ends with its last call");
        const auto hold = (*rests)->Keyframes.back()->CreateCopy();
        hold->Frame = _end;
        (*rests)->Keyframes.push_back(hold);
    }
    return std::move(_tracks);
}

} // namespace tarnwick

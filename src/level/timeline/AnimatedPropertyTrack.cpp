/*
 * Reads, checks and evaluates the tracks of an animation. ReadTrackData turns stored text into
 * tracks, and checkRead brings their keys into the order that the searches here need. Typed tracks
 * keep a second list, _keys, with raw pointers into the shared Keyframes, and values are read from
 * that list. Tracks with values find the two keys around a frame through between, while string
 * tracks hand out the keys that were passed since the last frame. After Keyframes changes,
 * RefreshKeyframeSubclassList must run before the next read, and GetTargetObject finds nothing
 * until Initialize has been called.
 */
#include "level/timeline/AnimatedPropertyTrack.h"
#include "core/foundation/GlobalEventManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "engine/describe/Record.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/timeline/LevelEditorAnimation.h"

namespace tarnwick
{

// --- Keys ---

void AnimatedPropertyKeyframe::Describe(TypeOf<AnimatedPropertyKeyframe>& type)
{
    type.Field("Frame", &AnimatedPropertyKeyframe::Frame);
}

void AnimatedPropertyKeyframe::SetSelected(bool value)
{
    // Unlike Mark, this does not compare with the old state: selecting a selected key raises both
    // events again.
    _isSelected = value;
    TellSelectionChanged(value);
}

void AnimatedPropertyKeyframe::TellSelectionChanged(bool hasAdded)
{
    // Deselecting raises only this event. Selecting raises it first and the more specific one
    // after it.
    DispatchEvent(GlobalEvents::LevelEditorAnimationKeyframeSelectionChanged);
    if (hasAdded)
        DispatchEvent(GlobalEvents::LevelEditorAnimationKeyframesAddedToSelection);
}

// --- All tracks ---

void AnimatedPropertyTrack::Describe(TypeOf<AnimatedPropertyTrack>& type)
{
    type.Field("TargetObjectID", &AnimatedPropertyTrack::TargetObjectID);
    type.Field("PropertyType", &AnimatedPropertyTrack::PropertyType);
    type.Field("Keyframes", &AnimatedPropertyTrack::Keyframes);
    type.Field("IsInFolder", &AnimatedPropertyTrack::IsInFolder);
    type.AfterReading(&AnimatedPropertyTrack::checkRead);
}

// Establishes what placeFor and between rely on: no null keys, ascending frames and one key per
// frame. canDrive and takes are virtual, so the concrete track decides what it accepts.
void AnimatedPropertyTrack::checkRead()
{
    if (!canDrive(PropertyType))
        throw std::invalid_argument("a track cannot animate " + EnumName(PropertyType));
    for (const auto& keyframe : Keyframes)
        if (keyframe && !takes(*keyframe))
            throw std::invalid_argument("one of its keys has the wrong type");
    std::erase_if(Keyframes, [](const auto& keyframe) { return !keyframe || keyframe->Frame < 0; });
    // The sort must be stable, because unique keeps the first of several equal frames. Keys read
    // at frames 5, 2, 5 and -1 become 2 and 5, and the 5 that stays is the one that came first in
    // the text.
    std::ranges::stable_sort(Keyframes, {}, [](const auto& keyframe) { return keyframe->Frame; });
    const auto doubles = std::ranges::unique(Keyframes, {}, [](const auto& keyframe) { return keyframe->Frame; });
    Keyframes.erase(doubles.begin(), doubles.end());
    RefreshKeyframeSubclassList();
}

void AnimatedPropertyTrack::Initialize(LevelEditorAnimation& animation) { _animation = animation; }

ObjectPlacedInLevel* AnimatedPropertyTrack::GetTargetObject() const
{
    // The search result is kept in _target, so the lookup by id runs again only while that
    // reference is empty.
    if (!_target && _animation)
        _target =
            LevelEditorObjectPlacementManager::Instance()->GetObjectWithID(TargetObjectID, _animation->GetLevelRoot());
    return _target;
}

// A binary search, valid only while Keyframes is sorted. Returns Keyframes.size() if all keys lie
// before the frame, so callers must check the index before using it.
size_t AnimatedPropertyTrack::placeFor(int frame) const
{
    const auto place =
        std::ranges::lower_bound(Keyframes, frame, {}, [](const auto& keyframe) { return keyframe->Frame; });
    return static_cast<size_t>(place - Keyframes.begin());
}

AnimatedPropertyKeyframe* AnimatedPropertyTrack::GetKeyframeAt(int frame) const
{
    const size_t place = placeFor(frame);
    return place < Keyframes.size() && Keyframes[place]->Frame == frame ? Keyframes[place].get() : nullptr;
}

std::string AnimatedPropertyTrack::GetPropertyTypeString() const { return EnumName(PropertyType); }

std::string AnimatedPropertyTrack::GetObjectDisplayName() const
{
    const ObjectPlacedInLevel* target = GetTargetObject();
    return target ? target->GetDisplayName() : "";
}

int AnimatedPropertyTrack::GetPropertySortPriority() const
{
    // Other tracks sort by their enum value, so reordering AnimatedPropertyType also reorders
    // them.
    return PropertyType == AnimatedPropertyType::CallMethod ? 1000 : static_cast<int>(PropertyType);
}

// --- Tracks with values ---

template <class K>
void TrackOf<K>::RefreshKeyframeSubclassList()
{
    // The pointers do not own the keys. After a key is erased from Keyframes, its pointer here
    // dangles until this list is rebuilt.
    _keys.clear();
    for (const auto& keyframe : Keyframes)
        if (K* key = dynamic_cast<K*>(keyframe.get()))
            _keys.push_back(key);
}

template <class K>
typename TrackOf<K>::Between TrackOf<K>::between(double frame) const
{
    if (_keys.empty())
        throw std::out_of_range("Can't call GetFrameAt for an animation with 0 frames!");
    // Finds the first key strictly after the frame, so a frame exactly on a key has that key as
    // the earlier one, with a part of 0.
    const auto next = std::ranges::upper_bound(_keys, frame, {}, [](const K* key) -> double { return key->Frame; });
    if (next == _keys.begin() || next == _keys.end())
    {
        // Outside the keys, and on the last one, the outermost key stands on both sides, which
        // holds its value without extrapolating.
        const K& outermost = next == _keys.begin() ? *_keys.front() : *_keys.back();
        return {outermost, outermost, 0};
    }
    const K &earlier = **std::prev(next), &later = **next;
    const int distance = later.Frame - earlier.Frame;
    // With keys at 10 and 20, frame 15 gives 5 / 10 = 0.5. With keys at 10 and 11 the distance is
    // 1, so the frame is rounded instead: 10.4 gives 0 and 10.6 gives 1, with nothing in between.
    const double passed = frame - earlier.Frame;
    // A jump happens at the same frame as the calls of that frame.
    return {earlier, later, static_cast<float>(distance > 1 ? passed / distance : std::rint(frame) - earlier.Frame)};
}

namespace
{
/// Throws if the absolute value of a number is larger than `most`, or if it is not a number.
void mustBeWithin(std::span<const float> numbers, float most)
{
    // The comparison is negated because every comparison with NaN is false, so NaN is rejected
    // too.
    for (const float number : numbers)
        if (!(std::abs(number) <= most))
            throw std::invalid_argument("one of its keys has the impossible value " + FloatText(number));
}
} // namespace

void AnimatedVector3Track::Describe(TypeOf<AnimatedVector3Track>& type)
{
    type.Base<AnimatedPropertyTrack>();
    type.AfterReading(&AnimatedVector3Track::checkRead);
}

// Reads _keys, so the check of the base class must have filled the list before. The span covers
// three floats from X on, which requires the components of Vector3 to lie next to each other.
void AnimatedVector3Track::checkRead()
{
    for (const AnimatedVector3Keyframe* key : _keys)
        mustBeWithin({&key->Value.X, 3}, LevelEditorTransform::Farthest);
}

bool AnimatedVector3Track::canDrive(AnimatedPropertyType type) const
{
    return type == AnimatedPropertyType::Position || type == AnimatedPropertyType::Rotation ||
           type == AnimatedPropertyType::Scale;
}

Vector3 AnimatedVector3Track::GetValueAt(double frame) const
{
    const Between keys = between(frame);
    return Lerp(keys.Earlier.Value, keys.Later.Value, keys.Part);
}

Quaternion AnimatedVector3Track::GetQuaternionValueAt(double frame) const
{
    // Angles blended as plain numbers would go from 350 to 10 degrees through 180. The keys are
    // therefore turned into quaternions first and blended afterwards.
    const Between keys = between(frame);
    const Quaternion earlier = Quaternion::FromEuler(keys.Earlier.Value);
    return keys.Part > 0 ? Lerp(earlier, Quaternion::FromEuler(keys.Later.Value), keys.Part) : earlier;
}

void AnimatedVector3ChildTrack::Describe(TypeOf<AnimatedVector3ChildTrack>& type)
{
    type.Base<AnimatedVector3Track>();
    type.Field("ChildName", &AnimatedVector3ChildTrack::ChildName);
    type.Field("IsUpperBody", &AnimatedVector3ChildTrack::IsUpperBody);
}

void AnimatedFloatTrack::Describe(TypeOf<AnimatedFloatTrack>& type)
{
    type.Base<AnimatedPropertyTrack>();
    type.Field("ClassName", &AnimatedFloatTrack::ClassName);
    type.Field("FieldName", &AnimatedFloatTrack::FieldName);
    type.AfterReading(&AnimatedFloatTrack::checkRead);
}

void AnimatedFloatTrack::checkRead()
{
    // With the largest float as the limit, only infinities and NaN are rejected.
    for (const AnimatedFloatKeyframe* key : _keys)
        mustBeWithin({&key->Value, 1}, std::numeric_limits<float>::max());
}

float AnimatedFloatTrack::GetValueAt(double frame) const
{
    const Between keys = between(frame);
    return Lerp(keys.Earlier.Value, keys.Later.Value, keys.Part);
}

void AnimatedBoolTrack::Describe(TypeOf<AnimatedBoolTrack>& type)
{
    type.Base<AnimatedPropertyTrack>();
    type.Field("ClassName", &AnimatedBoolTrack::ClassName);
    type.Field("FieldName", &AnimatedBoolTrack::FieldName);
}

// Rounding first makes the value switch at the nearest whole frame, like a jump in between. With
// true at 10 and false at 20, frame 19.6 already gives false.
bool AnimatedBoolTrack::GetValueAt(double frame) const { return between(std::rint(frame)).Earlier.Value; }

// --- Tracks with events ---

void AnimatedStringTrack::Describe(TypeOf<AnimatedStringTrack>& type) { type.Base<AnimatedPropertyTrack>(); }

bool AnimatedStringTrack::canDrive(AnimatedPropertyType type) const
{
    // The range test depends on the enum order: a value inserted between these two would be
    // accepted here as well. MakeFor has to create this class for the same types.
    return (type >= AnimatedPropertyType::PlayUpperAnimation && type <= AnimatedPropertyType::PlaySpeechSentence) ||
           type == AnimatedPropertyType::PlaySound;
}

const AnimatedStringKeyframe* AnimatedStringTrack::GetValueOn(int frame) const
{
    const AnimatedStringKeyframe* key = GetValueBeforeOrOn(frame);
    return key && key->Frame == frame ? key : nullptr;
}

const AnimatedStringKeyframe* AnimatedStringTrack::GetValueBeforeOrOn(int frame) const
{
    const auto next = firstAfter(frame);
    // No key before or on the frame means that the search stopped at the beginning, which also
    // covers a track without keys.
    return next == _keys.begin() ? nullptr : *std::prev(next);
}

const AnimatedStringKeyframe* AnimatedStringTrack::GetKeyframeAfter(int frame) const
{
    const auto next = firstAfter(frame);
    return next == _keys.end() ? nullptr : *next;
}

// With keys at 5, 50 and 95, going from frame 90 to 10 appends 95 and then 5. Going from 5 to 50
// appends only 50, and equal frames append nothing. A key at frame 0 is therefore passed only
// after a loop or if lastFrameRendered is negative.
void AnimatedStringTrack::WriteAllValuesToBuffer(int lastFrameRendered, int currentFrame, Keys& buffer) const
{
    auto key = firstAfter(lastFrameRendered);
    const auto end = firstAfter(currentFrame);
    if (currentFrame < lastFrameRendered)
    {
        buffer.insert(buffer.end(), key, _keys.end());
        key = _keys.begin();
    }
    buffer.insert(buffer.end(), key, end);
}

const AnimatedStringKeyframe* AnimatedStringTrack::GetLatestValue(int lastFrameRendered, int currentFrame) const
{
    Keys passed;
    WriteAllValuesToBuffer(lastFrameRendered, currentFrame, passed);
    // The buffer is local, but the key it points to belongs to the track and outlives it.
    return passed.empty() ? nullptr : passed.back();
}

// --- Folders ---

void AnimatedTracksFolder::Describe(TypeOf<AnimatedTracksFolder>& type)
{
    type.Base<AnimatedPropertyTrack>();
    type.Field("FolderName", &AnimatedTracksFolder::FolderName);
    type.Field("IsOpen", &AnimatedTracksFolder::IsOpen);
}

// --- Text format ---

AnimatedTracks ReadTrackData(const std::string& text)
{
    AnimatedTracks tracks;
    if (!text.empty())
        ReadRecord(App::Current().Types, text, tracks, {}, "TrackData");
    // Code that walks the tracks can then dereference each entry without a check.
    std::erase(tracks, nullptr);
    return tracks;
}

std::string WriteTrackData(const AnimatedTracks& tracks) { return WriteRecord(App::Current().Types, tracks); }

} // namespace tarnwick

#pragma once
#include "engine/world/Ref.h"
#include "level/timeline/AnimatedPropertyKeyframe.h"
#include "level/timeline/AnimatedPropertyType.h"

namespace tarnwick
{

class LevelEditorAnimation;
class ObjectPlacedInLevel;

/// Animates one property of one placed object. Frames are counted from the animation's start; see
/// LevelEditorAnimationManager::SamplesPerSecond.
class AnimatedPropertyTrack
{
public:
    /// The UniqueIndex of the object; -1 for a folder.
    int TargetObjectID = -1;
    AnimatedPropertyType PropertyType = AnimatedPropertyType::None;
    /// Sorted by frame, at most one per frame. All of them have the type that belongs to the track.
    std::vector<std::shared_ptr<AnimatedPropertyKeyframe>> Keyframes;
    /// True if the track belongs to the nearest folder above it.
    bool IsInFolder = false;

    virtual ~AnimatedPropertyTrack() = default;
    static void Describe(TypeOf<AnimatedPropertyTrack>& type);
    /// Creates a track of the type that drives such a property. Throws std::logic_error for None and Folder.
    static std::shared_ptr<AnimatedPropertyTrack> MakeFor(AnimatedPropertyType propertyType);
    virtual const TypeInfo& TypeIn(Types& types) const = 0;

    void Initialize(LevelEditorAnimation& animation);
    /// Null if the object does not exist. Each call then searches again.
    ObjectPlacedInLevel* GetTargetObject() const;

    bool HasAnyKeyframes() const { return !Keyframes.empty(); }
    int GetMaxFrame() const { return Keyframes.empty() ? 0 : Keyframes.back()->Frame; }
    /// Returns null if there is no key at that frame.
    AnimatedPropertyKeyframe* GetKeyframeAt(int frame) const;
    template <class K>
    K& GetOrCreateKeyframe(int frame)
    {
        if (K* there = dynamic_cast<K*>(GetKeyframeAt(frame)))
            return *there;
        auto made = std::make_shared<K>();
        made->Frame = frame;
        Keyframes.insert(Keyframes.begin() + static_cast<ptrdiff_t>(placeFor(frame)), made);
        RefreshKeyframeSubclassList();
        return *made;
    }
    /// Call this after every change to the keyframes, before reading a value.
    virtual void RefreshKeyframeSubclassList() {}

    /// The name that people see: "Position", or the name of the value that the track drives.
    virtual std::string GetPropertyTypeString() const;
    /// The name of the object; empty if the object is missing.
    virtual std::string GetObjectDisplayName() const;
    bool IsFolder() const { return PropertyType == AnimatedPropertyType::Folder; }
    virtual bool IsFolderOpen() const { return false; }
    /// Determines the order of an object's tracks. Method calls come last.
    int GetPropertySortPriority() const;

    /// A track is disabled when the robot that it has moved starts to move by itself. Playing the animation again
    /// enables the track.
    void SetDisabled(bool value) { _isDisabled = value; }
    bool IsDisabled() const { return _isDisabled; }
    // Used by the editor, and not stored in levels.
    bool IsSelectedInLevelEditor() const { return _isSelected; }
    void SetSelectedInLevelEditor(bool value) { _isSelected = value; }

    // Editing.
    /// True if the track drives that value of the object, or rotates that body part. A body part has no class name.
    virtual bool IsFor(std::string_view /*className*/, std::string_view /*fieldName*/) const { return true; }
    virtual void SetFor(const std::string& /*className*/, const std::string& /*fieldName*/) {}
    /// Adds a key with the value that the track has at that frame. Tracks of events do nothing, as they have no value
    /// to repeat.
    virtual void TryPlaceKeyframeAtFrame(LevelEditorAnimation& animation, int frame);
    /// Turns this into a track for the same property, with copies of the selected keys of the other track.
    virtual void CopyPropertiesAndSelectedKeyframesFrom(const AnimatedPropertyTrack& otherTrack);
    bool HasSelectedKeyframes() const;
    /// Includes both ends. Raises a single event.
    void SetSelectedOnKeyframesBetween(int minFrame, int maxFrame, bool selected);
    /// The same without an event. Returns false if nothing has changed.
    bool MarkKeyframesBetween(int minFrame, int maxFrame, bool selected);
    /// Returns false if there are none.
    bool DeleteSelectedKeyframes();
    /// Existing keys at the new frames are replaced.
    void MoveSelectedKeyframes(int offset);

protected:
    /// Whether this type of track can drive the property, and whether the key has the right type for it.
    virtual bool canDrive(AnimatedPropertyType propertyType) const = 0;
    virtual bool takes(const AnimatedPropertyKeyframe& keyframe) const = 0;
    /// The index of the first key at or after that frame.
    size_t placeFor(int frame) const;

private:
    void checkRead();

    Ref<LevelEditorAnimation> _animation;
    mutable Ref<ObjectPlacedInLevel> _target;
    bool _isDisabled = false, _isSelected = false;
};

/// Base of tracks whose keys have one common type.
template <class K>
class TrackOf : public AnimatedPropertyTrack
{
public:
    void RefreshKeyframeSubclassList() override;

protected:
    bool takes(const AnimatedPropertyKeyframe& keyframe) const override { return dynamic_cast<const K*>(&keyframe); }

    /// The two keys around a point in time, and how far it is from the first to the second, from 0 to 1.
    struct Between
    {
        const K &Earlier, &Later;
        float Part;
    };
    /// Does not interpolate between keys in successive frames, because they represent a jump. Throws std::out_of_range
    /// if there are no keys.
    Between between(double frame) const;

    std::vector<K*> _keys;
};

// Values can also be read between two frames, so that animated objects move as smoothly as everything else.

class AnimatedVector3Track : public TrackOf<AnimatedVector3Keyframe>
{
public:
    static void Describe(TypeOf<AnimatedVector3Track>& type);
    const TypeInfo& TypeIn(Types& types) const override { return types.Of<AnimatedVector3Track>(); }
    Vector3 GetValueAt(double frame) const;
    /// For keys that hold angles in degrees. Takes the shortest way from one rotation to the next.
    Quaternion GetQuaternionValueAt(double frame) const;
    void TryPlaceKeyframeAtFrame(LevelEditorAnimation& animation, int frame) override;

protected:
    bool canDrive(AnimatedPropertyType propertyType) const override;

private:
    void checkRead();
};

/// Rotates a part of a robot's body.
class AnimatedVector3ChildTrack final : public AnimatedVector3Track
{
public:
    std::string ChildName;
    bool IsUpperBody = false;

    static void Describe(TypeOf<AnimatedVector3ChildTrack>& type);
    const TypeInfo& TypeIn(Types& types) const override { return types.Of<AnimatedVector3ChildTrack>(); }
    std::string GetPropertyTypeString() const override { return ChildName + " rotation"; }
    bool IsFor(std::string_view, std::string_view bodyPartName) const override { return ChildName == bodyPartName; }
    void SetFor(const std::string&, const std::string& bodyPartName) override { ChildName = bodyPartName; }
    void TryPlaceKeyframeAtFrame(LevelEditorAnimation& animation, int frame) override;
    void CopyPropertiesAndSelectedKeyframesFrom(const AnimatedPropertyTrack& otherTrack) override;

protected:
    bool canDrive(AnimatedPropertyType type) const override { return type == AnimatedPropertyType::ChildRotation; }
};

/// Drives a field of one of the object's components.
template <class K>
class FieldTrackOf : public TrackOf<K>
{
public:
    std::string ClassName, FieldName;

    std::string GetPropertyTypeString() const override { return FieldName; }
    bool IsFor(std::string_view className, std::string_view fieldName) const override
    {
        return ClassName == className && FieldName == fieldName;
    }
    void SetFor(const std::string& className, const std::string& fieldName) override
    {
        ClassName = className, FieldName = fieldName;
    }
    void CopyPropertiesAndSelectedKeyframesFrom(const AnimatedPropertyTrack& otherTrack) override
    {
        this->AnimatedPropertyTrack::CopyPropertiesAndSelectedKeyframesFrom(otherTrack);
        const auto& other = dynamic_cast<const FieldTrackOf&>(otherTrack);
        SetFor(other.ClassName, other.FieldName);
    }
};

class AnimatedFloatTrack final : public FieldTrackOf<AnimatedFloatKeyframe>
{
public:
    static void Describe(TypeOf<AnimatedFloatTrack>& type);
    const TypeInfo& TypeIn(Types& types) const override { return types.Of<AnimatedFloatTrack>(); }
    float GetValueAt(double frame) const;
    void TryPlaceKeyframeAtFrame(LevelEditorAnimation& animation, int frame) override;

protected:
    bool canDrive(AnimatedPropertyType type) const override { return type == AnimatedPropertyType::FloatValue; }

private:
    void checkRead();
};

class AnimatedBoolTrack final : public FieldTrackOf<AnimatedBoolKeyframe>
{
public:
    static void Describe(TypeOf<AnimatedBoolTrack>& type);
    const TypeInfo& TypeIn(Types& types) const override { return types.Of<AnimatedBoolTrack>(); }
    /// The value of the last key up to that frame. Before the first key, the value of the first key.
    bool GetValueAt(double frame) const;
    void TryPlaceKeyframeAtFrame(LevelEditorAnimation& animation, int frame) override;

protected:
    bool canDrive(AnimatedPropertyType type) const override { return type == AnimatedPropertyType::BoolValue; }
};

/// A track whose keys are events: a method call, a sound, the start of an animation. The functions return null if there
/// is no such key.
class AnimatedStringTrack final : public TrackOf<AnimatedStringKeyframe>
{
public:
    using Keys = std::vector<const AnimatedStringKeyframe*>;

    static void Describe(TypeOf<AnimatedStringTrack>& type);
    const TypeInfo& TypeIn(Types& types) const override { return types.Of<AnimatedStringTrack>(); }
    const AnimatedStringKeyframe* GetValueOn(int frame) const;
    const AnimatedStringKeyframe* GetValueBeforeOrOn(int frame) const;
    const AnimatedStringKeyframe* GetKeyframeAfter(int frame) const;
    /// Appends the keys after `lastFrameRendered`, up to and including `currentFrame`. If `currentFrame` is the smaller
    /// one, the animation has looped: the remaining keys of the previous round come first.
    void WriteAllValuesToBuffer(int lastFrameRendered, int currentFrame, Keys& buffer) const;
    /// The last of those keys.
    const AnimatedStringKeyframe* GetLatestValue(int lastFrameRendered, int currentFrame) const;
    void TryPlaceKeyframeAtFrame(LevelEditorAnimation&, int) override {}

protected:
    bool canDrive(AnimatedPropertyType propertyType) const override;

private:
    auto firstAfter(int frame) const
    {
        return std::ranges::upper_bound(_keys, frame, {}, &AnimatedStringKeyframe::Frame);
    }
};

/// Groups the tracks below it in the editor.
class AnimatedTracksFolder final : public AnimatedPropertyTrack
{
public:
    std::string FolderName;
    bool IsOpen = false;

    static void Describe(TypeOf<AnimatedTracksFolder>& type);
    const TypeInfo& TypeIn(Types& types) const override { return types.Of<AnimatedTracksFolder>(); }
    std::string GetObjectDisplayName() const override { return FolderName; }
    bool IsFolderOpen() const override { return IsOpen; }

protected:
    bool canDrive(AnimatedPropertyType type) const override { return type == AnimatedPropertyType::Folder; }
    bool takes(const AnimatedPropertyKeyframe&) const override { return false; }
};

using AnimatedTracks = std::vector<std::shared_ptr<AnimatedPropertyTrack>>;

// The format in which levels store tracks: a text inside the level's own text.
/// Returns no tracks for an empty text. Throws DataError if the text is invalid. Drops duplicate keys and keys at
/// negative frames.
AnimatedTracks ReadTrackData(const std::string& text);
std::string WriteTrackData(const AnimatedTracks& tracks);

} // namespace tarnwick

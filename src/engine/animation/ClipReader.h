#pragma once
#include "engine/animation/AnimationClip.h"
#include "engine/animation/Limbs.h"
#include "engine/describe/Value.h"
#include <filesystem>
#include <map>
#include <optional>

namespace tarnwick
{

class App;

/// Named poses, and short names for bones, that several clips share. Read from .poses files.
class PoseBook : public Asset
{
public:
    struct Entry
    {
        ClipTarget Target;
        bool Adds = false;
        ClipValue Value;
        std::optional<ClipEase> Ease;
    };
    using Pose = std::vector<Entry>;

    /// Returns the path for a bone's short name, or null if neither this book nor any that it uses defines it.
    const std::string* FindBone(std::string_view name) const;
    const Pose* FindPose(std::string_view name) const;
    bool NamesBones() const { return !Bones.empty() || (Used && Used->NamesBones()); }

    std::map<std::string, std::string, std::less<>> Bones;
    std::map<std::string, Pose, std::less<>> Poses;
    std::vector<Limb> Legs, Arms;
    const Limb* FindArm(const std::string& hand) const;
    std::shared_ptr<PoseBook> Used;
};

/// Turns "Right" into "Left" and "ArmR" into "ArmL", and vice versa.
std::string MirroredName(std::string_view name);
/// Returns a data file's name relative to its data folder. It is used in messages and to find files next to it.
std::string DataName(const App& app, const std::filesystem::path& file);
/// Returns the path that a name in a data file refers to. A name without "/" refers to a file in the same folder.
std::string PathBeside(const std::string& file, const std::string& name);

/// Reads .clip and .poses files. See docs/animation.md for the format.
class ClipReader : public Reader
{
public:
    ClipReader(App& app, std::string file);
    std::shared_ptr<AnimationClip> ReadClip(const Node& node, std::string name);
    std::shared_ptr<PoseBook> ReadPoses(const Node& node);

private:
    using Pose = PoseBook::Pose;
    void readBook(const Node& node);
    void readLimb(const std::string& end, const Node& node, bool isArm);
    void hold(const Node& node, const AnimationClip& clip, std::vector<ClipCurve>& curves);
    Pose readPose(const Node& node, std::initializer_list<std::string_view> others);
    void readBone(const std::string& name, const Node& node, Pose& into);
    void readCalls(const Node& node, float time, std::vector<ClipEvent>& into);
    ClipEase readEase(const Node& node);
    ClipValue readValue(const Node& node, const std::string& what);
    std::string bonePath(const std::string& name, const Node& at) const;
    std::shared_ptr<AnimationClip> loadClip(const Node& name);
    void head(float degrees, std::vector<ClipCurve>& curves);
    void addMovement(const Node& node, AnimationClip& clip, std::vector<ClipCurve>& curves);
    void lag(const Node& node, const AnimationClip& clip, std::vector<ClipCurve>& curves);

    App& _app;
    std::shared_ptr<PoseBook> _book;
    ClipEase _ease;
};

} // namespace tarnwick

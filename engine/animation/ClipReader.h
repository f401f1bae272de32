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

/// Poses by name, and short names for bones, that clips share. Read from .poses files.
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

    /// The path of a bone's short name; null when no book on the way knows it.
    const std::string* FindBone(std::string_view name) const;
    const Pose* FindPose(std::string_view name) const;
    bool NamesBones() const { return !Bones.empty() || (Used && Used->NamesBones()); }

    std::map<std::string, std::string, std::less<>> Bones;
    std::map<std::string, Pose, std::less<>> Poses;
    std::vector<Limb> Legs, Arms;
    const Limb* FindArm(const std::string& hand) const;
    std::shared_ptr<PoseBook> Used;
};

/// "Right" becomes "Left" and "ArmR" becomes "ArmL", and the other way round.
std::string MirroredName(std::string_view name);
/// A data file's name as messages show it and as its neighbours are found: below its data folder.
std::string DataName(const App& app, const std::filesystem::path& file);
/// The path that a data file means by a name: one without "/" lies beside it.
std::string PathBeside(const std::string& file, const std::string& name);

/// Reads .clip and .poses files; docs/animation.md describes them.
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

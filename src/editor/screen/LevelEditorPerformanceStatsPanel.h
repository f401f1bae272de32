#pragma once
#include "engine/base/Colour.h"
#include "ui/widgets/GamePanel.h"
#include <map>

namespace tarnwick
{

class Label;

struct LevelEditorPerformanceStatsLimit
{
    int MaxCount = 0;
    Colour LimitColor;

    static void Describe(TypeOf<LevelEditorPerformanceStatsLimit>& type);
};

/// Shows how demanding the level is for a phone. It counts only visible objects, and only the difficulty that is being
/// edited.
class LevelEditorPerformanceStatsPanel : public GamePanel
{
public:
    using Limits = std::vector<LevelEditorPerformanceStatsLimit>;

    Ref<Label> ObjectCountLabel, TrisCountLabel, VertsCountLabel;
    /// In ascending order.
    Limits ObjectCountLimits, TrisLimits;

    static void Describe(TypeOf<LevelEditorPerformanceStatsPanel>& type);

    void Initialize();
    void OnFrame() override;

private:
    /// The total of all meshes of an object. Each library object is measured once, and again when new objects have been
    /// given their bodies.
    struct Meshes
    {
        int Triangles = 0, Vertices = 0;
    };

    void onChanged();
    const Meshes& meshesOf(const Object& placed, const std::string& path);

    bool _needsRefresh = false;
    std::optional<double> _countsAgainAt;
    std::map<std::string, Meshes> _meshesByPath;
};

} // namespace tarnwick

#pragma once
#include "level/objects/LevelObjectsLibraryManager.h"
#include <filesystem>

namespace tarnwick
{

class Camera;

/// Photographs all that can be placed for the editor's library, one thing after the other, each as large as its picture
/// allows. The build starts it; see tools/levels. Meanwhile things look as they do in the editor.
class LevelEditorScreenshotManager : public Singleton<LevelEditorScreenshotManager>
{
public:
    /// The thing that is being photographed stands in it.
    Ref<Object> ObjectToShootContainer;
    /// The same view before two grounds, so that the thing can be taken off them.
    Ref<Camera> WhiteCamera, BlackCamera;
    /// Towards the cameras.
    Vector3 CameraSourceAngle{-0.6f, 0.5f, -1};
    int OutputWidth = 128, OutputHeight = 128;
    /// Files of things whose front is not that of most scenery; robots are turned anyway.
    std::vector<std::string> LookingAlongZ;
    /// Meshes in place of things that nobody can see.
    std::vector<RenamePair> StandIns;
    /// What the cameras see, and nothing else.
    int TransparentScreenshotLayer = 31;

    static void Describe(TypeOf<LevelEditorScreenshotManager>& type);

    /// By their PreviewPathUnderResources into `folder`.
    void StartScreenshotting(std::vector<std::shared_ptr<LevelObjectEntry>> entries, std::filesystem::path folder);
    static bool IsTakingScreenshots() { return _isScreenshotting; }
    void OnDestroyed() override { _isScreenshotting = false; }

private:
    using Pixels = std::vector<Colour32>;
    Routine shootAll(std::vector<std::shared_ptr<LevelObjectEntry>> entries, std::filesystem::path folder);
    Routine shoot(LevelObjectEntry entry, std::filesystem::path file);
    void aim(const Vector3& middle, float halfHeight);
    /// Both cameras draw in this frame; ask for the picture at its end.
    void draw();
    Pixels picture() const;

    static inline bool _isScreenshotting = false;
};

} // namespace tarnwick

#pragma once
#include "level/objects/LevelObjectsLibraryManager.h"
#include <filesystem>

namespace tarnwick
{

class Camera;

/// Takes the pictures for the editor's library: one for each placeable object, as large as the picture allows. The
/// build runs it; see tools/levels. Meanwhile, objects look as they do in the editor.
class LevelEditorScreenshotManager : public Singleton<LevelEditorScreenshotManager>
{
public:
    /// Parent of the object that is being photographed.
    Ref<Object> ObjectToShootContainer;
    /// They have the same view but different backgrounds, so that the background can be removed.
    Ref<Camera> WhiteCamera, BlackCamera;
    /// Direction from the object to the cameras.
    Vector3 CameraSourceAngle{-0.6f, 0.5f, -1};
    int OutputWidth = 128, OutputHeight = 128;
    /// File names of the templates that face the other way than most scenery. They are turned round, and so are all
    /// robots.
    std::vector<std::string> LookingAlongZ;
    /// Meshes to show for objects that are invisible.
    std::vector<RenamePair> StandIns;
    /// The only layer that the cameras see.
    int TransparentScreenshotLayer = 31;

    static void Describe(TypeOf<LevelEditorScreenshotManager>& type);

    /// Writes the pictures to `folder`, under the entries' PreviewPathUnderResources.
    void StartScreenshotting(std::vector<std::shared_ptr<LevelObjectEntry>> entries, std::filesystem::path folder);
    static bool IsTakingScreenshots() { return _isScreenshotting; }
    void OnDestroyed() override { _isScreenshotting = false; }

private:
    using Pixels = std::vector<Colour32>;
    Routine shootAll(std::vector<std::shared_ptr<LevelObjectEntry>> entries, std::filesystem::path folder);
    Routine shoot(LevelObjectEntry entry, std::filesystem::path file);
    void aim(const Vector3& middle, float halfHeight);
    /// Makes both cameras draw in this frame. The picture is available at the end of the frame.
    void draw();
    Pixels picture() const;

    static inline bool _isScreenshotting = false;
};

} // namespace tarnwick

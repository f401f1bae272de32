#pragma once
#include "tests/support/game/pilot/Pilot.h"

namespace tarnwick
{

class Camera;
class LevelEditorCameraController;
class ObjectPlacedInLevel;

/// Uses the level editor as a person does, by pointer and keys only. Throws GaveUp if a step does not succeed.
class EditorHands
{
public:
    explicit EditorHands(Pilot& pilot) : _pilot(pilot) {}

    /// Starts at the title screen.
    void OpenEditor();
    /// Presses the button with that name in the panel with that name.
    void Press(const std::string& panel, const std::string& button);
    void Drag(Vector2 from, Vector2 to);
    /// Scrolls until the element can be clicked.
    void Reveal(const Object& element);
    void Click(const Object& element);

    // The level.
    /// Drags a thing such as "Block" from the library to a place on the ground. Selects it.
    ObjectPlacedInLevel& Place(const std::string& thing, const Vector3& where);
    void Select(const ObjectPlacedInLevel& placed, bool further = false);
    /// Drags a handle of the active tool by this many pixels.
    void Pull(const std::string& handle, Vector2 way);
    void Strike(Key key, bool withControl = false);

    static const LevelEditorCameraController& Rig();
    /// In pixels.
    static Vector2 OnScreen(const Camera& eye, const Vector3& point);
    void Expect(const std::string& what, bool holds);
    void Tell(const std::string& line);

private:
    const Object& folderOfLibrary(const std::string& path);

    Pilot& _pilot;
};

/// Builds a level with a cutscene and two difficulties, saves it and plays it. Then makes a challenge with it, plays
/// that, too, and moves the level into a folder under a new name.
void FlyEditor(Pilot& pilot);

} // namespace tarnwick

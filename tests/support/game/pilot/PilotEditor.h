#pragma once
#include "tests/support/game/pilot/Pilot.h"

namespace tarnwick
{

class Camera;
class LevelEditorCameraController;
class ObjectPlacedInLevel;

/// What a person does in the level editor, by pointer and keys alone. Whatever does not come about throws GaveUp.
class EditorHands
{
public:
    explicit EditorHands(Pilot& pilot) : _pilot(pilot) {}

    /// From the title screen.
    void OpenEditor();
    /// A button of that name in the panel of that name.
    void Press(const std::string& panel, const std::string& button);
    void Drag(Vector2 from, Vector2 to);
    /// Turns the wheel until a click would reach it.
    void Reveal(const Object& element);
    void Click(const Object& element);

    // The level.
    /// Drags "Block" out of the library, to that place on the ground. It is selected then.
    ObjectPlacedInLevel& Place(const std::string& thing, const Vector3& where);
    void Select(const ObjectPlacedInLevel& placed, bool further = false);
    /// By a handle of the active tool, so many pixels.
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

/// Builds a level with an cutscene and two difficulties, saves and plays it, makes a challenge with it and plays that
/// too, and puts the level into a folder under a name of its own.
void FlyEditor(Pilot& pilot);

} // namespace tarnwick

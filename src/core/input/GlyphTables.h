#pragma once
#include <map>
#include <string>
#include <string_view>

namespace tarnwick
{

/// A button or stick of a controller model, and its picture.
struct ControllerIconEntry
{
    std::string ControllerGuid;
    int ElementIdentifierId = 0;
    std::string ElementIdentifierName;
    std::string ControllerName;
    std::string EditorControllerName;
    int ElementIdentifierType = 0;
    std::string PathUnderResources;
};

struct KeyboardIconEntry
{
    std::string KeyName;
    int KeyCode = 0;
    std::string PathUnderResources;
};

struct MouseIconEntry
{
    std::string ButtonName;
    int ElementIdentifierId = 0;
    std::string PathUnderResources;
};

/// Tables of the pictures that hints show for buttons. Each line describes one button in tab-separated cells, and the
/// first line is a header. Lines with an invalid number or GUID are skipped.
namespace GlyphTables
{

/// In the controller table, the id for the pictures that all controllers without their own use.
inline constexpr std::string_view AnyController = "00000000-0000-0000-0000-000000000000";

/// The keys are GuidIdentifierTuple texts.
std::map<std::string, ControllerIconEntry> ReadControllers(std::string_view text);
std::map<int, KeyboardIconEntry> ReadKeyboard(std::string_view text);
std::map<int, MouseIconEntry> ReadMouse(std::string_view text);

std::string GuidIdentifierTuple(std::string_view joystickGuid, int elementIdentifierId);

} // namespace GlyphTables

} // namespace tarnwick

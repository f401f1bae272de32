#pragma once
#include <string>

namespace tarnwick
{

/// Starts the gameplay scene, and returns to its title screen if a game cannot continue.
namespace StartUp
{
/// Initialises the managers in the only order that satisfies their dependencies. Managers that are missing in the scene
/// are skipped.
void InitializeManagers();

/// Leaves the game. The title screen then shows the text with this id.
void ReturnToTitleScreenWithMessage(const std::string& textID);
/// Shows the message from the previous scene, if there is one.
void ShowMessageLeftForTitleScreen();

// Text ids of the messages.
inline constexpr const char* GameCouldNotStart = "errorGameCouldNotStart";
inline constexpr const char* LevelCouldNotLoad = "errorLevelCouldNotLoad";
inline constexpr const char* ChallengeCouldNotStart = "errorChallengeCouldNotStart";
} // namespace StartUp

} // namespace tarnwick

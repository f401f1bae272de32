#pragma once
#include <string>

namespace tarnwick
{

/// The beginning of the gameplay scene, and the way back to it when a game cannot go on.
namespace StartUp
{
/// In the one order in which they can lean on each other. Those that a scene lacks are left out.
void InitializeManagers();

/// Leaves the game; the title screen then shows that text, by its id.
void ReturnToTitleScreenWithMessage(const std::string& textID);
/// Of the scene before, if there is one.
void ShowMessageLeftForTitleScreen();

// The texts.
inline constexpr const char* GameCouldNotStart = "errorGameCouldNotStart";
inline constexpr const char* LevelCouldNotLoad = "errorLevelCouldNotLoad";
inline constexpr const char* ChallengeCouldNotStart = "errorChallengeCouldNotStart";
} // namespace StartUp

} // namespace tarnwick

#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

/// For which store, platform and purpose this program was built. Code that differs by that asks here; the answers never
/// change.
class GameVersionManager : public Singleton<GameVersionManager>
{
public:
    static constexpr bool IsEditorBuild() { return false; }
    static constexpr bool IsSteamBuild() { return true; }
    static constexpr bool IsItchBuild() { return false; }
    static constexpr bool IsXboxOneBuild() { return false; }
    static constexpr bool IsSwitchBuild() { return false; }
    static constexpr bool IsPS4Build() { return false; }
    static constexpr bool IsConsoleBuild() { return IsXboxOneBuild() || IsSwitchBuild() || IsPS4Build(); }
    static constexpr bool IsDevelopmentPreviewBuild() { return false; }
    /// Serves matches, and has no player of its own.
    static bool IsMultiplayerServerBuild() { return App::Current().Kept<Purpose>().IsMultiplayerServer; }
    /// The first thing that such a program says; a test can have one beside others.
    static void SetMultiplayerServerBuild(App& app) { app.Kept<Purpose>().IsMultiplayerServer = true; }
    static constexpr bool IsDemoVersion() { return false; }

    static constexpr const char* GetOperatingSystemString() { return "WIN"; }
    static constexpr const char* GetDemoVersionString() { return ""; }
    /// Names this build to the game's servers.
    static std::string GetPlatformName()
    {
        return std::string("Steam ") + GetOperatingSystemString() + GetDemoVersionString();
    }

private:
    struct Purpose
    {
        bool IsMultiplayerServer = false;
    };
};

} // namespace tarnwick

#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

/// What a program is built for; docs/building.md tells how one is chosen.
enum class BuildFlavour
{
    Steam,
    Itch,
    XboxOne,
    Switch,
    PS4,
    // These are sold, or given away, where the first one is.
    Demo,
    DevelopmentPreview,
    /// For those who make the game.
    Editor
};

/// For which store, platform and purpose this program was built. Code that differs by that asks here; the answers never
/// change.
class GameVersionManager : public Singleton<GameVersionManager>
{
public:
    static bool IsEditorBuild() { return purpose().Flavour == BuildFlavour::Editor; }
    static bool IsSteamBuild() { return !IsItchBuild() && !IsConsoleBuild(); }
    static bool IsItchBuild() { return purpose().Flavour == BuildFlavour::Itch; }
    static bool IsXboxOneBuild() { return purpose().Flavour == BuildFlavour::XboxOne; }
    static bool IsSwitchBuild() { return purpose().Flavour == BuildFlavour::Switch; }
    static bool IsPS4Build() { return purpose().Flavour == BuildFlavour::PS4; }
    static bool IsConsoleBuild() { return IsXboxOneBuild() || IsSwitchBuild() || IsPS4Build(); }
    static bool IsDevelopmentPreviewBuild() { return purpose().Flavour == BuildFlavour::DevelopmentPreview; }
    static bool IsDemoVersion() { return purpose().Flavour == BuildFlavour::Demo; }
    /// Serves matches, and has no player of its own.
    static bool IsMultiplayerServerBuild() { return purpose().IsMultiplayerServer; }

    // The first thing that a program says. Tests can have several beside one another.
    static void SetFlavour(App& app, BuildFlavour flavour) { app.Kept<Purpose>().Flavour = flavour; }
    static void SetMultiplayerServerBuild(App& app) { app.Kept<Purpose>().IsMultiplayerServer = true; }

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
        BuildFlavour Flavour = BuildFlavour::Steam;
        bool IsMultiplayerServer = false;
    };
    static const Purpose& purpose() { return App::Current().Kept<Purpose>(); }
};

} // namespace tarnwick

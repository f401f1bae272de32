#include "engine/app/Engine.h"

using namespace tarnwick;

/// Runs the whole engine with all its libraries for one frame, without a game or a window.
int main()
{
    App app({.Data = DataFolders()});
    AddEngine(app);
    app.Frame(1.0 / 60);
}

#include "engine/app/Engine.h"

using namespace tarnwick;

/// The whole engine with all its libraries, without a game or a window, for one frame.
int main()
{
    App app({.Data = DataFolders()});
    AddEngine(app);
    app.Frame(1.0 / 60);
}

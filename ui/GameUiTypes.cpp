/*
 * Registers the components named here with the type registry it is given, then passes the same
 * registry on for the mobile types.
 */
#include "ui/GameUiTypes.h"
#include "ui/AndroidAdLib.h"
#include "ui/ErrorWindow.h"
#include "ui/GameUIRoot.h"
#include "ui/Main.h"
#include "ui/SaveDataResetDialog.h"
#include "ui/SaveIndicator.h"
#include "ui/mobile/MobileTypes.h"

namespace tarnwick
{

void AddGameUiTypes(Types& types)
{
    types.Add<AndroidAdLib, ErrorWindow, GameUIRoot, Main, SaveDataResetDialog, SaveIndicator>();
    AddMobileTypes(types);
}

} // namespace tarnwick

#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

class Image;
class Label;

// What most panels do.

/// In the player's language.
std::string Translated(const std::string& stringID);
/// A stranger's text for a place of that size: without line breaks, and ending in "…" where it is longer.
std::string ShortLine(const std::string& text, size_t mostLetters);
/// Where a controller is to rest.
void FocusOn(Object* element);
void FocusOn(const Component& control);
/// A sound of the library by its name, heard alike everywhere.
void PlayMenuSound(const std::string& sound);
void SetShown(const std::vector<Ref<Object>>& objects, bool shown);
/// As a bar, and in whole percent, rounded down.
void ShowFraction(float fraction, Image& fill, Label& label);
/// Ends with the first frame at whose end the object is not active.
Routine UntilInactive(Ref<Object> object);
/// Addresses of the web only.
void OpenInBrowser(const std::string& address);
/// Tells everybody, and ends the program.
void QuitGame();

} // namespace tarnwick

#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

class Image;
class Label;

// Helpers that most panels use.

/// Returns the text in the player's language.
std::string Translated(const std::string& stringID);
/// Shortens text from other people to a single line of at most `mostLetters` letters. Longer text ends in "…".
std::string ShortLine(const std::string& text, size_t mostLetters);
/// Gives the element the focus for controllers.
void FocusOn(Object* element);
void FocusOn(const Component& control);
/// Call this in each frame. The tab key then leads to the next text field of the panel, and from the last one to the
/// first. What is typed there replaces its content.
void FollowTabKey(const Object& panel);
/// Plays a sound of the library by name. The sound has no position, so it is equally loud everywhere.
void PlayMenuSound(const std::string& sound);
void SetShown(const std::vector<Ref<Object>>& objects, bool shown);
/// Shows the fraction as a bar and as a whole percentage, rounded down.
void ShowFraction(float fraction, Image& fill, Label& label);
/// Ends at the end of the first frame in which the object is inactive.
Routine UntilInactive(Ref<Object> object);
/// Opens web addresses only.
void OpenInBrowser(const std::string& address);
/// Notifies all listeners, and ends the program.
void QuitGame();

} // namespace tarnwick

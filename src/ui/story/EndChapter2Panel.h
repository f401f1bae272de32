#pragma once

#include "ui/story/ChapterEnding.h"

namespace tarnwick
{

/// The end of the second chapter.
class EndChapter2Panel : public ChapterEnding
{
public:
    static void Describe(TypeOf<EndChapter2Panel>& type) { type.Base<ChapterEnding>(); }
};

} // namespace tarnwick

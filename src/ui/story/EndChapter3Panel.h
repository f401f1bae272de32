#pragma once

#include "ui/story/ChapterEnding.h"

namespace tarnwick
{

/// The end of the third chapter.
class EndChapter3Panel : public ChapterEnding
{
public:
    static void Describe(TypeOf<EndChapter3Panel>& type) { type.Base<ChapterEnding>(); }
};

} // namespace tarnwick

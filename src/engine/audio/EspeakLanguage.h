#pragma once
#include <string>

namespace tarnwick
{

/// Returns espeak's name for a language. Its "cmn" turns characters into pinyin, and then reads that as English.
inline std::string EspeakLanguage(const std::string& code) { return code.starts_with("zh") ? "cmn-latn-pinyin" : code; }

} // namespace tarnwick

#pragma once
#include <benchmark/benchmark.h>
#include <string>

/// The name of a benchmark, with its budget if it has one: `->Name(FIGURE("copying a template | 0.2 ms"))`. It includes
/// the file, which ./bench searches for.
#define FIGURE(text) (std::string(__FILE__ ": ") + (text))

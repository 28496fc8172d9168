#include <benchmark/benchmark.h>

#include "engine/base/log.h"

int main(int argc, char** argv) {
    vantrel::SetConsole(vantrel::ConsoleLog::Nothing);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}

#include <gtest/gtest.h>

#include "engine/base/log.h"

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    vantrel::SetConsole(vantrel::ConsoleLog::Nothing);
    return RUN_ALL_TESTS();
}

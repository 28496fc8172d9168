#include <gtest/gtest.h>

#include "engine/base/log.h"

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    vantrel::SetConsoleEnabled(false);
    return RUN_ALL_TESTS();
}

#pragma once

#include <gmock/gmock.h>

#include "app/DataCenter/ConfigData.h"
#include "engine/files/Files.h"

// Tests over the tables that ship.
class TablesTest : public testing::Test {
protected:
    static void SetUpTestSuite() {
        engine::files = engine::Files(PROJECT_ROOT, "");
        ConfigData.load();
        ConfigData->init();
    }
    static void TearDownTestSuite() {
        ConfigData.unload();
        engine::files = {};
    }
};

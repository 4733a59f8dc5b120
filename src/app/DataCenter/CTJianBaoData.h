#pragma once

#include "app/Shared.h"

class MainScene;

// What the business report counts. Not there yet.
class CTJianBaoDataModule {
public:
    void initToHomeScene(MainScene&) {}
};
inline Shared<CTJianBaoDataModule> CTJianBaoData;

#include "Sample.h"

#include "app/DataCenter/ConfigData.h"
#include "app/Define.h"
#include "app/QVutil.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/public/ImageCheckBox.h"
#include "app/public/QvSound.h"

void loadSampleClient() {
    Define.load();
    QvEventCenter.load();
    ConfigData.load();
    ConfigData->init();
    QVutil.load();
    ImageCheckBox.load();
    QvSound.load();
}

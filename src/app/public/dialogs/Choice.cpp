#include "app/public/dialogs/Choice.h"

#include <utility>

#include "app/QVutil.h"
#include "app/ScreenLayer.h"
#include "app/public/WayOut.h"
#include "app/public/dialogs/Alert.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Image.h"

using namespace engine;

namespace {
constexpr std::int64_t z = 200;  // of all dialogs
}  // namespace

void choose(std::string_view question, const std::string& noWord, std::function<void(bool yes)> answered) {
    const Ref<Node> dialog = Alert->showTypeTwo(question, AlertModule::TYPE_YES_NO, std::move(answered));
    if (!dialog) return;
    const LayoutMap map = QVutil->createMap(*dialog);
    map.image("Text_NO").load(noWord);
    markWayOut(map["Button_NO"], false);
    map.widget("Image_baseMap_01").setTouchEnabled(true);
    onTap(*dialog, [&layer = *dialog] { layer.removeFromParent(); });
    Loop::current()->scene()->addChild(dialog, z);
}

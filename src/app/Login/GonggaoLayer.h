#pragma once

#include <string>

#include "app/ScreenLayer.h"
#include "engine/files/Value.h"

// The notice: the text that comes with the list of servers or, on the Japan edition's phones, a web page.
class GonggaoLayer : public ScreenLayer {
public:
    static constexpr std::int64_t z = 99999;

    // `address`: a web page to show in place of the news.
    explicit GonggaoLayer(std::string address = "");

    void updateNotice(const engine::Value& server_list);
    void initWebView();

private:
    std::string address;
};

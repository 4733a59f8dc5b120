#pragma once

#include <string>

// The account that the phone's platform has logged in.
struct PlatformLogin {
    // Channels for which a build can be made, and kinds of accounts.
    enum platform_enum {
        no_channel = 0,
        publisher_a = 39,
        publisher_b = 42,
        multi_channel = 44,  // its SDK itself asks the player before the game closes
        app_market = 46,
        direct_alipay = 47,
        publisher_a_english = 48,
        publisher_c = 68,
        korea_google = 89,
        korea_facebook = 92,
        direct_ios = 117,
        japan_edition = 600,  // as an account: a guest
    };

    std::string RoleID;
    std::string NickName;
    std::string accessToken;
    std::string platform;  // a number: which kind of account it is
    std::string U9_channel, U9_subchannel, U9_plat, U9_uuid;
    std::string ext1, ext2;
};

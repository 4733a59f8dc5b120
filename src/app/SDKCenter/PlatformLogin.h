#pragma once

#include <string>

// The account that the phone's platform has logged in.
struct PlatformLogin {
    std::string RoleID;
    std::string NickName;
    std::string accessToken;
    std::string platform;  // a number: which kind of account it is
    std::string U9_channel, U9_subchannel, U9_plat, U9_uuid;
    std::string ext1, ext2;
};

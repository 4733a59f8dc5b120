#pragma once

#include "app/Way.h"
#include "app/models/MessageHandlers.h"

struct FriendInfo;

namespace Ways {
inline constexpr Way<const FriendInfo&> foundPlayer{"foundPlayer"};  // the result of a search
}  // namespace Ways

// Friends and visits.
class FriendCtrl : public MessageHandlers {
public:
    void init() override;
};

#pragma once

#include <string>
#include <vector>

#include "app/DataCenter/GuestData.h"
#include "app/DataCenter/MenuData.h"
#include "app/DataCenter/PetData.h"
#include "app/ScreenLayer.h"

// The latest comments of a member of the staff, about a dish, or of a guest. New ones appear while it is open.
class ManageTalkLayer : public ScreenLayer {
public:
    explicit ManageTalkLayer(const OwnPet& employee);
    explicit ManageTalkLayer(const MainMenu& dish);
    explicit ManageTalkLayer(const CustomerTalk& guest);

    struct Comment {
        enum Mood { plain, glad, upset };

        std::string icon, name, time, text;
        Mood mood = plain;
    };

private:
    void follow(std::function<std::vector<Comment>()> read);
    std::vector<Comment> commentsOfGuest(int id);
};

#pragma once

#include <string>
#include <vector>

#include "app/DataCenter/GuestData.h"
#include "app/DataCenter/MenuData.h"
#include "app/DataCenter/PetData.h"
#include "app/ScreenLayer.h"

// Shows the latest comments of a pet at work, about a dish, or of a guest. New ones appear while the window is open.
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

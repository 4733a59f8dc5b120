// Replies of the real server with every amount blown up. The sanitizers watch how the client calculates with them.
#include <limits>

#include "Played.h"
#include "adorn.pb.h"
#include "app/DataCenter/ConfigData.h"
#include "app/Ways.h"
#include "app/net/NetEngine.h"
#include "mail.pb.h"
#include "menu.pb.h"
#include "pet.pb.h"
#include "scene.pb.h"
#include "server/visit.h"

namespace {

using google::protobuf::Message;
using Field = google::protobuf::FieldDescriptor;

// Whether this field keeps its value, as the client needs it to find what the amounts belong to.
bool leadsTheWay(std::string_view name) {
    return name.ends_with("id") || name == "ret" || name == "state" || name == "status" || name == "job";
}

void blowUp(Message& message, bool upwards) {
    const auto& reflection = *message.GetReflection();
    const auto extreme = [upwards]<class Number>(Number) {
        return upwards ? std::numeric_limits<Number>::max() : std::numeric_limits<Number>::min();
    };
    for (int i = 0; i < message.GetDescriptor()->field_count(); ++i) {
        const Field* field = message.GetDescriptor()->field(i);
        if (field->is_repeated()) {
            for (int n = 0; field->message_type() && n < reflection.FieldSize(message, field); ++n)
                blowUp(*reflection.MutableRepeatedMessage(&message, field, n), upwards);
        } else if (field->message_type()) {
            if (reflection.HasField(message, field)) blowUp(*reflection.MutableMessage(&message, field), upwards);
        } else if (leadsTheWay(field->name())) {
            continue;
        } else if (field->cpp_type() == Field::CPPTYPE_INT32) {
            reflection.SetInt32(&message, field, extreme(0));
        } else if (field->cpp_type() == Field::CPPTYPE_INT64) {
            reflection.SetInt64(&message, field, extreme(std::int64_t{}));
        }
    }
}

struct ExtremeNumbers : Played, testing::WithParamInterface<bool> {
    ExtremeNumbers()
        : Played({.player = [](save::Player& player) {
              for (int slot = 0; slot < 3; ++slot) player.mutable_staff(slot)->set_pet_id(player.pets(slot).pet_id());
          }}) {}

    void hear(Message&& message) {
        blowUp(message, GetParam());
        server.happen(playerId(), [&](Visit& visit) { visit.push(message); });
        pass(0.2);
    }
    void visit(const std::function<void()>& open) {
        open();
        pass(0.6);
        pressBack();
        pass(0.6);
    }
};

TEST_P(ExtremeNumbers, OverflowNowhere) {
    Player& model = join("옆집");
    auto pets = model.ask<wire::SGetAllPets>(wire::CGetAllPets());
    for (auto& pet : *pets.mutable_pet_datas()) {
        for (const SkillRow& skill : ConfigData->st_skill) {
            for (int copy = 0; copy < 3; ++copy) pet.add_skill_datas()->set_skill_id(skill.skill_id);
        }
    }
    hear(model.ask<wire::SMailList>(wire::CMailList()));
    hear(model.ask<wire::SGetAllMenu>(wire::CGetAllMenu()));
    hear(model.ask<wire::SGetAllAdorn>(wire::CGetAllAdorn()));
    hear(std::move(pets));
    NetEngine->sendMessage(wire::CGetTeam());
    settle();
    hear(model.ask<wire::SGetMainSceneInfo>(wire::CGetMainSceneInfo()));
    hear(wire::SSceneChangeExp());
    wire::SNewPet recruited;
    recruited.mutable_pet_data()->set_pet_id(6002);
    hear(std::move(recruited));

    visit([] { Ways::mailbox(); });
    visit([] { Ways::recipeBook(); });
    visit([] { Ways::petDetail(6001); });
    visit([] { Ways::management(1); });
    visit([] { Ways::furnitureShop(); });
    hear(wire::SSceneChangeLevel());
    hear(wire::SReconnect());
    pass(3);
    log.lines.clear();  // errors about such numbers are expected
}

INSTANTIATE_TEST_SUITE_P(UpAndDown, ExtremeNumbers, testing::Bool());

}  // namespace

#pragma once

#include "Played.h"
#include "app/DataCenter/PropData.h"
#include "app/SDKCenter/SDKCenter.h"
#include "engine/Platform.h"
#include "engine/text/Catalogue.h"
#include "server/save.pb.h"

// A played game with the steps of a customer, and a stand-in for the phone's store.
class Shopping : public Played {
protected:
    explicit Shopping(Beginning beginning = {}) : Played(std::move(beginning)) { toasts.clear(); }
    using Value = engine::Value;

    static std::int64_t owned(int prop_id) { return PropData->getPropNums(prop_id); }
    void tapBeside() { pass(0.5), tapAt({5, 5}); }  // an earlier tap would close nothing
    void agree() {
        tap("Button_YES");
        pass(0.5);  // the question closes first
        settle();
    }

    // Cells count from 0, in the order of reading.
    void tapProduct(std::size_t cell) {
        waitFor("Image_payitem");
        pass(0.5);
        tap(*findAll("PayScreen/Image_di").at(cell));
    }
    void openPack(const std::string& name) {
        for (const engine::Node* card : findAll("ScrollView_libao/Text_name_M")) {
            if (text(*card) == engine::translated(name)) return tap(within(*card->parent(), "Image_di"));
        }
        throw std::runtime_error(name + " is not on the shelves");
    }
    void buyPack(const std::string& name) {
        openPack(name);
        tap("Button_buy");
        agree();
    }

    // From now on the game runs on a phone, whose store notes what it is asked and answers only when the test does.
    void usePhone() {
        engine::platform.globals["info"]["platform"] = int{PlatformLogin::korea_google};
        SDKCenter->bridge = [this](std::string_view operation, const Value& record) -> std::optional<Value> {
            if (operation == "onSDKPay") orders.push_back(record);
            if (operation == "onSDKLogin" && !storeAccount.isAbsent())
                return engine::platform.call("onSDKLoginSuccess", storeAccount);
            return operation == "onSDKPay" ? std::optional(Value()) : std::nullopt;
        };
    }
    void storeLogsIn(int platform, const std::string& user) {
        storeAccount =
            Value::Map{{"RoleID", user}, {"platform", std::to_string(platform)}, {"accessToken", "key of " + user}};
        engine::platform.call("onSDKLoginSuccess", storeAccount);
    }

    std::vector<Value> orders;
    Value storeAccount;
};

#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

// The publisher's service that sends push messages to players of the Korea edition, and remembers whether they want
// any.
class PushService {
public:
    // Whether this build has a push service. Its address must be HTTPS or on this machine, since the requests are
    // private.
    static bool isThere();

    // Asks the service whether the player wants push messages. `answered` gets an empty value if the service doesn't
    // say.
    void ask(std::function<void(std::optional<bool> allowed)> answered);
    // Whether ask() has got the player's choice from the service. Only then can change() be used.
    bool isKnown() const { return !Push_url->empty(); }
    void change(bool allowed, std::function<void()> done) const;

private:
    using Query = std::vector<std::pair<std::string, std::string>>;
    // The query that change() sends, empty until ask() has filled it in. It is shared with ask()'s callback, since the
    // service may answer after the screen has closed.
    std::shared_ptr<Query> Push_url = std::make_shared<Query>();
};

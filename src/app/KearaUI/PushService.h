#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

// The publisher's service that sends push messages to players of the Korea edition, and keeps whether they want any.
class PushService {
public:
    // Whether this build has one. What it is told is private, so it has to be an encrypted address or this machine's.
    static bool isThere();

    // Whether the player wants pushes; nothing when the service does not say.
    void ask(std::function<void(std::optional<bool> allowed)> answered);
    // Only a player whose state the service has told can change it.
    bool isKnown() const { return !Push_url->empty(); }
    void change(bool allowed, std::function<void()> done) const;

private:
    using Query = std::vector<std::pair<std::string, std::string>>;
    // What every change repeats. Shared with the answer, which may come after its screen has gone.
    std::shared_ptr<Query> Push_url = std::make_shared<Query>();
};

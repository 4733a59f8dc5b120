// pose: shows the movements of animated figures on a sheet, some moments of each, to judge them at a glance.
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <string>
#include <vector>

#include "engine/animation/Armature.h"
#include "engine/animation/Skeleton.h"
#include "engine/draw/Graphics.h"
#include "engine/files/Files.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr const char* usage =
    "pose [--from FOLDER]... [--out poses.png] [--size 1.5] [--cell 110x130] [--moments 6] [--only MOVEMENT]...\n"
    "     [--foot 24] [--back #9fc48a] [--wide 1560] FILE...\n"
    "  FILE is a model as the game names it, e.g. battle/pet/PET_6001/PET_6001.ExportJson\n";

struct Job {
    std::vector<std::string> folders, files, only;
    std::string out = "poses.png", back = "#9fc48a";
    double size = 1, width = 110, height = 130, wide = 1560, foot = 24;
    int moments = 6;
};

bool read(int count, char** words, Job& job) {
    for (int i = 1; i < count; ++i) {
        const std::string word = words[i];
        if (!word.starts_with("--")) {
            job.files.push_back(word);
            continue;
        }
        if (++i == count) return false;
        const std::string value = words[i];
        if (word == "--from")
            job.folders.push_back(value);
        else if (word == "--out")
            job.out = value;
        else if (word == "--only")
            job.only.push_back(value);
        else if (word == "--back")
            job.back = value;
        else if (word == "--size")
            job.size = std::atof(value.c_str());
        else if (word == "--foot")
            job.foot = std::atof(value.c_str());
        else if (word == "--wide")
            job.wide = std::atof(value.c_str());
        else if (word == "--moments")
            job.moments = std::atoi(value.c_str());
        else if (word != "--cell" || std::sscanf(value.c_str(), "%lfx%lf", &job.width, &job.height) != 2)
            return false;
    }
    return !job.files.empty() && job.moments > 0;
}

}  // namespace

int main(int count, char** words) {
    Job job;
    if (!read(count, words, job)) {
        std::fputs(usage, stderr);
        return 2;
    }
    std::vector<std::string> paths;
    for (const std::string& folder : job.folders) paths.insert(paths.end(), {folder, folder + "/layouts"});
    files.setSearchPaths(paths);

    struct Shown {
        std::shared_ptr<const Model> model;
        std::string file, movement;
        double duration;
    };
    std::vector<Shown> rows;
    for (const std::string& file : job.files) {
        const auto model = models.load(file);
        if (!model) return 1;
        const auto add = [&](const std::string& name, const Rig::Movement& movement) {
            if (job.only.empty() || std::find(job.only.begin(), job.only.end(), name) != job.only.end())
                rows.push_back({model, file, name, movement.duration});
        };
        for (const auto& [name, movement] : model->names) add(name, *movement);
        if (model->names.empty()) {
            for (const auto& movement : model->rig->movements) add(movement.name, movement);
        }
    }

    const double strip = job.width * job.moments;
    const int across = std::max(1, int(job.wide / strip));
    const int down = (int(rows.size()) + across - 1) / across;
    const Size size{strip * across, job.height * down};
    Graphics screen({Window::Kind::OffScreen, "poses", int(size.width), int(size.height), size});
    for (Shown& row : rows) row.model = models.load(row.file);  // again, with pictures for this window
    Loop loop(size);
    const auto scene = make<Panel>();
    scene->setSize(size);
    scene->setBackground(Rig::color(job.back));
    scene->setBackgroundOpacity(255);
    loop.enterScene(scene);
    for (std::size_t i = 0; i < rows.size(); ++i) {
        const double left = strip * double(int(i) % across),
                     foot = size.height - job.height * (double(int(i) / across) + 1);
        for (int moment = 0; moment < job.moments; ++moment) {
            const auto figure = make<Armature>(rows[i].movement, rows[i].model);
            figure->setPosition(job.width / 2, job.foot);
            figure->setScale(job.size);
            const auto cell = make<Panel>();
            cell->setSize({job.width, job.height});
            cell->setPosition(left + job.width * moment, foot);
            cell->setBackgroundOpacity(0);
            cell->setClipping(true);
            cell->addChild(figure);
            scene->addChild(cell);
            figure->play(rows[i].movement, Armature::Run::Looping);
            for (double ahead = rows[i].duration * moment / job.moments; ahead > 0; ahead -= 1. / 60)
                figure->animate(std::min(ahead, 1. / 60));
        }
        const auto label = make<Label>();
        label->setText(rows[i].movement);
        label->setAnchor({0, 0});
        label->setPosition(left + 4, foot + 1);
        label->setTint({40, 30, 20});
        scene->addChild(label);
    }
    screen.renderer.begin(screen.window.screen());
    loop.draw(screen.renderer);
    screen.renderer.end();
    return screen.window.read().savePng(job.out) ? 0 : 1;
}

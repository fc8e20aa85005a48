#include "engine/device/device.h"
#include "game/program.h"

int main(int count, char** arguments) {
    Program::Options options;
    if (!Program::Read(count, arguments, options)) return 2;
    Device::Current().shared_folder = Device::Find("mornvale").save_folder / "street";
    if (!Program::Open(options)) return 1;
    while (App::Frame()) {
    }
    Program::Close();
}

#pragma once
#include <GLES3/gl3.h>

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw.h"

namespace engine::gl {

// A shader file of assets/shaders, with lines like "#define FINE" in front. Throws with the compiler's words.
class Program {
 public:
  explicit Program(std::string_view resource, std::string_view defines = "");
  void Use() const { glUseProgram(id_); }
  int Place(const char* name) const;         // of a uniform; names are literals
  void Set(const Settings& settings) const;  // those the shader has
  mutable long pass = -1;                    // the last one its common uniforms were set for

 private:
  GLuint id_ = 0;
  mutable std::vector<std::pair<const char*, int>> places_;
};

// Vertices that are new every frame, in one buffer with the way they are read.
class Stream {
 public:
  struct Part {
    int place, size;
    GLenum type;
    std::size_t offset;
  };
  Stream(std::size_t stride, std::initializer_list<Part> parts);
  void Fill(const void* data, std::size_t bytes);
  void Bind() const { glBindVertexArray(array_); }

 private:
  GLuint array_ = 0, buffer_ = 0;
  std::size_t room_ = 0;
};

// Triangles that are new every frame.
class Triangles {
 public:
  void Fill(const std::vector<std::uint32_t>& indices);

 private:
  GLuint buffer_ = 0;
};

// Corners 0 1 2 3 of every quad make two triangles; one list serves all streams.
class Quads {
 public:
  void Bind(std::size_t quads);

 private:
  GLuint buffer_ = 0;
  std::size_t room_ = 0;
};

// A picture to draw into, that can be read back.
class Target {
 public:
  Target(int width, int height);
  ~Target();
  Target(const Target&) = delete;
  Target& operator=(const Target&) = delete;
  void Bind() const { glBindFramebuffer(GL_FRAMEBUFFER, frame_); }
  PicturePtr Read() const;
  int width() const { return width_; }
  int height() const { return height_; }
  GLuint frame() const { return frame_; }

 private:
  int width_, height_;
  GLuint frame_ = 0, colour_ = 0, depth_ = 0;
};

// Textures of pictures that are made of pixels.
class Textures {
 public:
  GLuint Find(const Picture& picture);
  void NextFrame();       // lets go of those not seen for long
  std::size_t drawn = 0;  // pixels so far

 private:
  struct Made {
    GLuint id = 0;
    long used = 0;
  };
  std::map<std::uint64_t, Made> made_;  // by picture
  long frame_ = 0;
};

}  // namespace engine::gl
